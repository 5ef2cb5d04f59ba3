import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react'
import { StyleSheet } from 'react-native'
import Swipeable, { type SwipeableMethods } from 'react-native-gesture-handler/ReanimatedSwipeable'
import { useRowKey } from '../frames/useRowState'
import { STAYS_OPEN, type SwipeAction, SwipeButton } from './SwipeButton'
import { Touchable } from './Touchable'

/** The button behind a row. */
export interface RowAction {
  action: SwipeAction
  /** Tells a screen reader what it does: "Edit scene 2". */
  label: string
  onAction: () => void
  /** How long the row stays aside, in milliseconds. */
  staysOpen?: number
}

interface SwipeRowProps extends RowAction {
  role?: 'link' | 'button'
  onPress: () => void
  children: ReactNode
}

/** A row that opens something, and moves aside for a button. The keyboard's focus moves it too. */
export function SwipeRow(props: SwipeRowProps) {
  const { action, label, onAction, staysOpen = STAYS_OPEN, role = 'link', onPress, children } = props
  const rowKey = useRowKey()
  const row = useRef<SwipeableMethods>(null)
  const isDragged = useRef(false)
  const [isOpen, setIsOpen] = useState(false)
  const close = () => row.current?.close()

  useEffect(() => {
    if (!isOpen) return
    const timer = setTimeout(close, staysOpen)
    return () => clearTimeout(timer)
  }, [isOpen, staysOpen])

  // A long list shows another thing in the same row.
  const closeIfOpen = useEffectEvent(() => isOpen && close())
  useEffect(() => void closeIfOpen(), [rowKey])

  function act() {
    close()
    onAction()
  }

  function press() {
    // With a mouse each drag ends in a click.
    if (isDragged.current) return
    close()
    onPress()
  }

  const drag = () => (isDragged.current = true)
  const endDrag = () => setTimeout(() => (isDragged.current = false))
  return (
    <Swipeable
      ref={row}
      onSwipeableOpenStartDrag={drag}
      onSwipeableCloseStartDrag={drag}
      onSwipeableWillOpen={endDrag}
      onSwipeableWillClose={endDrag}
      overshootRight={false}
      onSwipeableOpen={() => setIsOpen(true)}
      onSwipeableClose={() => setIsOpen(false)}
      renderRightActions={() => (
        <SwipeButton
          action={action}
          aria-label={label}
          onFocus={() => row.current?.openRight()}
          onBlur={close}
          onPress={act}
        />
      )}
    >
      <Touchable role={role} onPress={press} style={styles.row}>
        {children}
      </Touchable>
    </Swipeable>
  )
}

const styles = StyleSheet.create({ row: { outlineOffset: -3 } })
