import { type RefObject, useEffect, useEffectEvent, useState } from 'react'
import { fieldKeys } from '../controls/keyboard'
import type { ScrollingList } from '../frames/LongList'
import { useHasMouse } from '../frames/mouse'

interface List {
  list: RefObject<ScrollingList | null>
  /** The keys of the rows. */
  rows: string[]
  /** Another one begins without a mark. */
  query: string
  /** The rows answer it. Those for the former one may still be there. */
  isComplete: boolean
  take: (index: number) => void
}

/**
 * Who types into the search box of a list needs no mouse: Down and Up mark a row, Enter takes it, or the only one. Gives the key of
 * the marked row, and what the search box needs. A keyboard on the screen has Enter too, and closes by it.
 */
export function useMarkedRow({ list, rows, query, isComplete, take }: List) {
  const [marked, setMarked] = useState({ key: '', query })
  const index = isComplete && marked.query === query ? rows.indexOf(marked.key) : -1

  function mark(next: number) {
    if (!isComplete || rows[next] === undefined) return
    setMarked({ key: rows[next], query })
    show(list.current!, next)
  }

  function enter() {
    if (!isComplete) setEarly(query)
    else if (index >= 0) take(index)
    else if (query && rows.length === 1) take(0)
  }

  // Who types fast presses Enter before the answer is there.
  const [early, setEarly] = useState('')
  if (early && early !== query) setEarly('')
  const isDue = isComplete && early !== ''
  const enterLate = useEffectEvent(enter)
  useEffect(() => {
    if (isDue) enterLate()
  }, [isDue])

  const keys = fieldKeys({ ArrowDown: () => mark(index + 1), ArrowUp: () => mark(index - 1), Enter: enter })
  return [rows[index], useHasMouse() ? keys : {}] as const
}

/** The wheel may have moved the list far away, where there is no row yet that could tell its place. */
function show(list: ScrollingList, index: number) {
  const { y, height } = list.getLayout(index)!
  const lowest = y + height - list.getWindowSize().height
  list.scrollToOffset({ offset: Math.min(Math.max(list.getAbsoluteLastScrollOffset(), lowest), y), animated: false })
}
