import type { FlashListRef } from '@shopify/flash-list'
import { createContext, type RefObject, useContext, useInsertionEffect, useRef } from 'react'
import { isOver, presentMoment } from './acts'
import { useRowKey } from './useRowState'

type List = Pick<
  FlashListRef<never>,
  | 'getAbsoluteLastScrollOffset'
  | 'getFirstItemOffset'
  | 'getLayout'
  | 'getWindowSize'
  | 'prepareForLayoutAnimationRender'
  | 'scrollToOffset'
>

interface PressedRow extends ReturnType<typeof presentMoment> {
  key: string
  /** The distance between the top of the list and the row, in pixels. A row that was cut off is moved until all of it is visible. */
  top: number
}

/**
 * Leaves a pressed row where it is while rows above it appear or disappear, until the user goes on. `keep` is called with the key
 * of the pressed row, before the rows change, and `hold` whenever the list has rendered rows.
 *
 * `find` returns the index of the first row with one of the given keys, or -1. `onMoved` is called when the list has scrolled,
 * with the index of the row and its distance from the top of the list.
 */
export function useHeldRow(
  listRef: RefObject<List | null>,
  find: (keys: readonly string[]) => number,
  onMoved: (index: number, top: number) => void,
) {
  const pressed = useRef<PressedRow>(null)
  // With refs alone, `keep` stays the same function. Otherwise all rows would render again whenever some have changed.
  // React Compiler recognises `listRef` by the end of its name.
  const latestFind = useRef(find)
  const getHeld = () => (pressed.current && !isOver(pressed.current) ? pressed.current : undefined)

  useInsertionEffect(() => {
    latestFind.current = find
    // Otherwise FlashList would keep its first visible row in place, and then ignore for a moment that it is scrolled.
    if (getHeld()) listRef.current?.prepareForLayoutAnimationRender()
  }, [listRef, find])

  function keep(key: string) {
    const list = listRef.current
    const row = list?.getLayout(latestFind.current([key]))
    if (!list || !row) return
    const room = Math.max(0, list.getWindowSize().height - row.height)
    const top = Math.min(Math.max(0, placeOf(list, row) - list.getAbsoluteLastScrollOffset()), room)
    pressed.current = { key, top, ...presentMoment() }
  }

  function hold() {
    const held = getHeld()
    const list = listRef.current
    if (!held || !list) return
    const index = latestFind.current([held.key])
    const row = list.getLayout(index)
    if (!row) return
    const place = placeOf(list, row)
    const offset = Math.max(0, place - held.top)
    if (Math.abs(offset - list.getAbsoluteLastScrollOffset()) < 1) return
    list.scrollToOffset({ offset, animated: false })
    onMoved(index, place - offset)
  }

  return { keep, hold }
}

/** The scroll position at which the row is at the top of the list. */
const placeOf = (list: List, row: { y: number }) => list.getFirstItemOffset() + row.y

/** The function `keep` of the list that contains a row. */
export const KeepContext = createContext<(key: string) => void>(() => {})

/**
 * For a control that opens or closes something in a list. Returns a function that leaves the control's row in its place, even if
 * rows above it disappear at the same time.
 */
export function useKeepInSight() {
  const keep = useContext(KeepContext)
  const key = useRowKey()
  return () => keep(key)
}
