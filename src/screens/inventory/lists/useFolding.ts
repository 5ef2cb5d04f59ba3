import { useState } from 'react'
import type { SearchResult } from '../../../repositories/search'
import type { Holding } from '../../../repositories/views/inventoryIndex'

export type Section = 'unassigned' | 'closets' | 'sets'

/** What is open. */
interface Folding {
  sections: readonly Section[]
  /** Of all closets and sets at most one. */
  holder?: string
}

const WITHOUT_SEARCH: Folding = { sections: ['closets', 'sets'] }

const keyOf = ({ type, id }: SearchResult) => `${type} ${id}`

/**
 * Which sections of the inventory are open, and which closet or set. All that a search finds can be seen at first. What the
 * only closet or set holds, too: so a scanned barcode shows its thing at once.
 */
export function useFolding(query: string, holdings: readonly Holding[]) {
  const [changed, setChanged] = useState<ReadonlyMap<string, Folding>>(new Map())
  const only = holdings.length === 1 ? keyOf(holdings[0]!.holder) : undefined
  const found: Folding = { sections: ['unassigned', 'closets', 'sets'], holder: only }
  const folding = changed.get(query) ?? (query ? found : WITHOUT_SEARCH)
  const { sections, holder } = folding
  const change = (part: Partial<Folding>) => setChanged(new Map(changed).set(query, { ...folding, ...part }))
  const isOpen = (section: Section) => sections.includes(section)
  return {
    isOpen,
    toggle: (section: Section) =>
      change({ sections: isOpen(section) ? sections.filter((other) => other !== section) : [...sections, section] }),
    open: holdings.find((holding) => keyOf(holding.holder) === holder),
    toggleHolder(record: SearchResult) {
      const key = keyOf(record)
      change({ holder: key === holder ? undefined : key })
    },
  }
}
