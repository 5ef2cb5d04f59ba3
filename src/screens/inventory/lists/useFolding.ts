import { useState } from 'react'
import { keyOf } from '../../../cards/indexes'
import type { SearchResult } from '../../../repositories/search'
import type { Holding } from '../../../repositories/views/inventoryIndex'

export type Section = 'unassigned' | 'closets' | 'sets'

const SECTIONS: readonly Section[] = ['unassigned', 'closets', 'sets']

/**
 * Which sections of the inventory are open, and which closet or set: one at most, as long as it is in the list. All that a
 * search finds can be seen at first. What the only closet or set holds, too: so a scanned barcode shows its thing at once.
 */
export function useFolding(query: string, holdings: readonly Holding[]) {
  const [listed, setListed] = useState<readonly Section[]>(['closets', 'sets'])
  const unfolded = { query, sections: SECTIONS, isHolderClosed: false }
  const [search, setSearch] = useState(unfolded)
  const [holder, setHolder] = useState<string>()
  // What was folded is open again when the same barcode comes once more.
  if (search.query !== query) setSearch(unfolded)
  const sections = query ? search.sections : listed
  const only = query && !search.isHolderClosed && holdings.length === 1 ? holdings[0] : undefined
  const open = holdings.find((holding) => keyOf(holding.holder) === holder) ?? only
  return {
    isOpen: (section: Section) => sections.includes(section),
    toggle(section: Section) {
      const next = toggled(sections, section)
      if (query) setSearch({ ...search, sections: next })
      else setListed(next)
    },
    open,
    toggleHolder(record: SearchResult) {
      const isOpen = open !== undefined && keyOf(open.holder) === keyOf(record)
      setHolder(isOpen ? undefined : keyOf(record))
      setSearch({ ...search, isHolderClosed: isOpen })
    },
  }
}

const toggled = <Key>(keys: readonly Key[], key: Key) =>
  keys.includes(key) ? keys.filter((other) => other !== key) : [...keys, key]
