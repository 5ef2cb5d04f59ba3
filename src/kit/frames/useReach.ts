import type { FlashListRef } from '@shopify/flash-list'
import { type RefObject, useEffect, useRef } from 'react'

type List = Pick<
  FlashListRef<never>,
  'getAbsoluteLastScrollOffset' | 'getFirstItemOffset' | 'getLayout' | 'getWindowSize' | 'scrollToIndex'
>

/** The row that the user has reached: one with these keys. It is placed at the top of the list, or else in the middle. */
interface Goal {
  keys: readonly string[]
  place?: 'top'
}

/** How long a list waits for a row that is still being read, in milliseconds. Later the user may have scrolled elsewhere. */
const PATIENCE = 3000

/**
 * Returns a function that scrolls the list to the first row with one of the given keys, unless this row is visible. If the row
 * is still being read, the list scrolls once the row is there. `find` returns the index of that row, or -1. Once the row is
 * visible, `onReached` gets its index.
 */
export function useReach(
  list: RefObject<List | null>,
  find: (keys: readonly string[]) => number,
  onReached?: (index: number) => void,
) {
  const goal = useRef<Goal>(null)

  function go() {
    const index = goal.current && list.current ? find(goal.current.keys) : -1
    if (index < 0) return
    const { place } = goal.current!
    goal.current = null
    void scrollToRow(list.current!, index, place).then(() => onReached?.(index))
  }

  useEffect(() => {
    // The rows may have just changed, and browsers tell the list its new scroll position only in the next frame.
    if (goal.current) requestAnimationFrame(go)
  })

  return (keys: readonly unknown[], place?: 'top') => {
    const wish = { keys: keys.map(String), place }
    goal.current = wish
    setTimeout(() => goal.current === wish && (goal.current = null), PATIENCE)
    go()
  }
}

async function scrollToRow(list: List, index: number, place?: 'top') {
  const row = list.getLayout(index)
  // The list may have become shorter since the last frame.
  if (!row) return
  const { y, height } = row
  const above = list.getFirstItemOffset() + y
  const top = above - list.getAbsoluteLastScrollOffset()
  const room = list.getWindowSize().height - height
  // Scroll positions are rounded, so a row that lacks less than a pixel counts as visible.
  if (top > -1 && top < room + 1) return
  // iPhones would scroll past the beginning of the list, to bring one of its first rows to the middle.
  const viewPosition = place === 'top' || room <= 0 ? 0 : Math.min(0.5, above / room)
  await list.scrollToIndex({ index, viewPosition, animated: false })
}
