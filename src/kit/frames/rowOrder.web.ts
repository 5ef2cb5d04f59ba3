import { useRef } from 'react'
import type { View } from 'react-native'

const PAUSE = 200

/**
 * The keyboard and screen readers follow the order in the page, which a long list doesn't keep. It is mended when the
 * scrolling pauses, and whenever the focus moves. The focus doesn't pass to what is drawn in the place of a row that has left:
 * the next key would press a button there.
 */
export function useRowOrder(keyAt: (index: number) => string) {
  const frame = useRef<View & HTMLElement>(null)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const focusedKey = useRef<string>(undefined)
  const listRows = () =>
    Array.from(frame.current?.querySelector('[data-index]')?.parentElement?.children ?? []) as HTMLElement[]
  const findFocused = () => listRows().find(hasFocus)
  const keyOf = (row?: HTMLElement) => row && keyAt(Number(row.dataset.index))
  const sort = () => sortRows(listRows())

  function onFocus() {
    focusedKey.current = keyOf(findFocused())
    sort()
  }

  function onCommit() {
    const row = findFocused()
    if (row && keyOf(row) !== focusedKey.current) (document.activeElement as HTMLElement).blur()
    clearTimeout(timer.current)
    timer.current = setTimeout(sort, PAUSE)
  }

  return { frame, onFocus, onCommit }
}

const hasFocus = (row: HTMLElement) => row.contains(document.activeElement)

/** The row with the focus stays where it is: moved, it would lose it. */
function sortRows(rows: HTMLElement[]) {
  rows.sort((one, other) => Number(one.dataset.index) - Number(other.dataset.index))
  const focused = rows.findIndex(hasFocus)
  for (let i = focused; i > 0; i--) {
    if (rows[i]!.previousSibling !== rows[i - 1]) rows[i]!.before(rows[i - 1]!)
  }
  for (let i = Math.max(focused, 0); i < rows.length - 1; i++) {
    if (rows[i]!.nextSibling !== rows[i + 1]) rows[i]!.after(rows[i + 1]!)
  }
}
