import { type ComponentProps, type RefObject, useLayoutEffect, useRef, useState } from 'react'
import { StyleSheet } from 'react-native'
import { LongList, type ScrollingList } from '../frames/LongList'
import { offsetFor } from './useMarkedRow'

interface OptionListProps<Row> extends ComponentProps<typeof LongList<Row>> {
  ref: RefObject<ScrollingList | null>
  /** The index of the chosen row, or -1. */
  chosen: number
}

/** A list that opens with the chosen row in sight. */
export function OptionList<Row>({ ref, chosen, ...props }: OptionListProps<Row>) {
  const { length } = props.data ?? []
  const [isLoaded, setIsLoaded] = useState(false)
  const isPlaced = useRef(false)
  useLayoutEffect(() => {
    if (!isLoaded || isPlaced.current || chosen < 0) return
    const list = ref.current!
    // While all rows fit on the screen, the list may still be incomplete. The missing rows could push the chosen one out of sight.
    isPlaced.current = offsetFor(list, length - 1) > 0
    const isAtTop = list.getAbsoluteLastScrollOffset() <= 0
    const isBelow = offsetFor(list, chosen) > 0
    if (isAtTop && isBelow) void list.scrollToIndex({ index: chosen, viewPosition: 0.5, animated: false })
  }, [isLoaded, chosen, length, ref])

  return (
    <LongList
      {...props}
      ref={ref}
      // Called when the heights of the first rows are known. Only then can the list tell whether the chosen row is visible.
      onLoad={() => setIsLoaded(true)}
      // Otherwise the user would see the top of the list for a moment.
      style={chosen > 0 && !isLoaded ? styles.hidden : undefined}
    />
  )
}

const styles = StyleSheet.create({ hidden: { opacity: 0 } })
