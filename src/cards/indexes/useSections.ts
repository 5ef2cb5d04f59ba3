import { useState } from 'react'

/**
 * Which sections of a list are open. Each new search opens all sections: a closed one would hide what was found. Without
 * a search text, the sections are as the user left them.
 */
export function useSections<Section>(query: string, closedAtFirst: readonly Section[] = []) {
  const [listed, setListed] = useState(closedAtFirst)
  const [search, setSearch] = useState<{ query: string; closed: readonly Section[] }>({ query, closed: [] })
  if (search.query !== query) setSearch({ query, closed: [] })
  const closed = query ? search.closed : listed
  return {
    isOpen: (section: Section) => !closed.includes(section),
    toggle(section: Section) {
      const next = closed.includes(section) ? closed.filter((other) => other !== section) : [...closed, section]
      if (query) setSearch({ query, closed: next })
      else setListed(next)
    },
  }
}
