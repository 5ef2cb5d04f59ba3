import { useRef } from 'react'
import type { View } from 'react-native'

const PAUSE = 200

/**
 * The keyboard and screen readers follow the order in the page, which a long list doesn't keep. It is mended when the
 * scrolling pauses, and whenever the focus moves.
 */
export function useRowOrder() {
  const frame = useRef<View & HTMLElement>(null)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const sort = () => sortRows(frame.current?.querySelector('[data-index]')?.parentElement)

  function sortSoon() {
    clearTimeout(timer.current)
    timer.current = setTimeout(sort, PAUSE)
  }

  return { frame, sort, sortSoon }
}

/** The row with the focus stays where it is: moved, it would lose it. */
function sortRows(list?: Element | null) {
  const rows = Array.from(list?.children ?? []) as HTMLElement[]
  rows.sort((one, other) => Number(one.dataset.index) - Number(other.dataset.index))
  const focused = rows.findIndex((row) => row.contains(document.activeElement))
  for (let i = focused; i > 0; i--) {
    if (rows[i]!.previousSibling !== rows[i - 1]) rows[i]!.before(rows[i - 1]!)
  }
  for (let i = Math.max(focused, 0); i < rows.length - 1; i++) {
    if (rows[i]!.nextSibling !== rows[i + 1]) rows[i]!.after(rows[i + 1]!)
  }
}
