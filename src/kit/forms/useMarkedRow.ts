import { useState } from 'react'
import { fieldKeys } from '../controls/keyboard'
import { useHasMouse } from '../frames/mouse'

interface List {
  /** The keys of the rows. */
  rows: string[]
  /** Another one begins without a mark. */
  query: string
  take: (index: number) => void
}

/**
 * Who types into the search box of a list needs no mouse: Down and Up mark a row, Enter takes it, or the only one. Gives the key of
 * the marked row, and what the search box needs. A keyboard on the screen has Enter too, and closes by it.
 */
export function useMarkedRow({ rows, query, take }: List) {
  const [marked, setMarked] = useState({ key: '', query })
  const index = marked.query === query ? rows.indexOf(marked.key) : -1
  const mark = (next: number) => rows[next] !== undefined && setMarked({ key: rows[next], query })

  function enter() {
    if (index >= 0) take(index)
    else if (query && rows.length === 1) take(0)
  }

  const keys = fieldKeys({ ArrowDown: () => mark(index + 1), ArrowUp: () => mark(index - 1), Enter: enter })
  return [rows[index], useHasMouse() ? keys : {}] as const
}
