import type { FlashListRef } from '@shopify/flash-list'
import { type RefObject, useLayoutEffect, useRef } from 'react'
import { isOver, presentMoment } from './acts'

type List = Pick<
  FlashListRef<never>,
  'getAbsoluteLastScrollOffset' | 'getFirstItemOffset' | 'getLayout' | 'getWindowSize' | 'scrollToIndex'
>

/** The row that the user has reached: the first one with one of these keys. */
interface Goal extends ReturnType<typeof presentMoment> {
  keys: readonly string[]
  /** The present index of the row. Undefined until the row has been read. */
  index?: number
  /** How far from the edge the list places the row: see `INSET`. Undefined until the list has to scroll. */
  inset?: number
}

/**
 * Returns a function that scrolls to the row that the user has reached, the first one with one of the given keys. The row stays
 * in sight while rows are added or deleted, until the user goes on: touches the screen, scrolls or types. The row may still be
 * missing: the list then scrolls once the row has been read.
 *
 * `find` returns the index of the first row with one of the keys, or -1. `onArrived` gets this index once the row is in sight.
 */
export function useReach(
  list: RefObject<List | null>,
  find: (keys: readonly string[]) => number,
  onArrived?: (index: number) => void,
) {
  const goal = useRef<Goal>(null)

  function go() {
    const present = goal.current
    if (!present || isOver(present) || !list.current) return
    const index = find(present.keys)
    if (index < 0) return
    const isFirst = present.index === undefined
    present.index = index
    const way = scrollToRow(list.current, index, present)
    if (isFirst) void way.then(() => isOver(present) || onArrived?.(present.index!))
  }

  // A layout effect cancels the frame of the former rows in time. Their `find` would return an index that is now another row's.
  useLayoutEffect(() => {
    if (!goal.current || isOver(goal.current)) return
    // The rows may have just changed, and browsers tell the list its new scroll position only in the next frame.
    const frame = requestAnimationFrame(go)
    return () => cancelAnimationFrame(frame)
  })

  return function reach(keys: readonly unknown[]) {
    goal.current = { keys: keys.map(String), ...presentMoment() }
    go()
  }
}

/** A row that was out of sight is placed this far from the edge, as a part of the list's height. So its neighbours show too. */
const INSET = 0.25

/** Scrolls until the row is visible, or its top if it is higher than the list. A visible row stays where it is. */
async function scrollToRow(list: List, index: number, goal: Goal) {
  const row = list.getLayout(index)
  // The list may have become shorter since the last frame.
  if (!row) return
  const { y, height } = row
  const above = list.getFirstItemOffset() + y
  const top = above - list.getAbsoluteLastScrollOffset()
  const room = list.getWindowSize().height - height
  // Scroll positions are rounded, so a row that lacks less than a pixel counts as visible.
  if (top > Math.min(0, room) - 1 && top < Math.max(0, room) + 1) return
  const isCutOff = top > -height && top < room + height
  // While the list scrolls to a row that was out of sight, the row is cut off for a moment. So the first choice counts.
  const inset = (goal.inset ??= isCutOff ? 0 : INSET)
  // iPhones would scroll past the beginning of the list, to place one of its first rows lower than it can be.
  const viewPosition = room <= 0 ? 0 : top > 0 ? 1 - inset : Math.min(inset, above / room)
  await list.scrollToIndex({ index, viewPosition, animated: false })
}
