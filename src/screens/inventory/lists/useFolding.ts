import { useState } from 'react'
import { keyOf } from '../../../cards/indexes'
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

/**
 * Which sections of the inventory are open, and which closet or set. All that a search finds can be seen at first. What the
 * only closet or set holds, too: so a scanned barcode shows its thing at once.
 */
export function useFolding(query: string, holdings: readonly Holding[]) {
  const [changed, setChanged] = useState<ReadonlyMap<string, Folding>>(new Map())
  const only = holdings.length === 1 ? keyOf(holdings[0]!.holder) : undefined
  const start: Folding = query ? { sections: ['unassigned', 'closets', 'sets'], holder: only } : WITHOUT_SEARCH
  const { sections, holder } = changed.get(query) ?? start
  const change = (next: (folding: Folding) => Partial<Folding>) =>
    setChanged((former) => {
      const folding = former.get(query) ?? start
      return new Map(former).set(query, { ...folding, ...next(folding) })
    })
  return {
    isOpen: (section: Section) => sections.includes(section),
    toggle: (section: Section) => change(({ sections }) => ({ sections: toggled(sections, section) })),
    open: holdings.find((holding) => keyOf(holding.holder) === holder),
    toggleHolder: (record: SearchResult) =>
      change(({ holder }) => ({ holder: holder === keyOf(record) ? undefined : keyOf(record) })),
  }
}

const toggled = <Key>(keys: readonly Key[], key: Key) =>
  keys.includes(key) ? keys.filter((other) => other !== key) : [...keys, key]
