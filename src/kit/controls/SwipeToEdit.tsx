import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react'
import { StyleSheet } from 'react-native'
import Swipeable, { type SwipeableMethods } from 'react-native-gesture-handler/ReanimatedSwipeable'
import { GOLDEN_YELLOW } from '../../text/colours'
import { Icon } from '../icons'
import { Touchable } from './Touchable'

const STAYS_OPEN = 5000

interface Props {
  /** Tells a screen reader what is edited. */
  label: string
  onEdit: () => void
  onPress: () => void
  children: ReactNode
}

/** A row that opens something, and moves aside for an edit button. The keyboard's focus opens it too. */
export function SwipeToEdit({ label, onEdit, onPress, children }: Props) {
  const row = useRef<SwipeableMethods>(null)
  const isDragged = useRef(false)
  const [isOpen, setIsOpen] = useState(false)
  const close = () => row.current?.close()

  useEffect(() => {
    if (!isOpen) return
    const timer = setTimeout(close, STAYS_OPEN)
    return () => clearTimeout(timer)
  }, [isOpen])

  // A long list shows another thing in the same row.
  const closeIfOpen = useEffectEvent(() => isOpen && close())
  useEffect(() => void closeIfOpen(), [label])

  function edit() {
    close()
    onEdit()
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
        <Touchable
          aria-label={label}
          onFocus={() => row.current?.openRight()}
          onBlur={close}
          onPress={edit}
          style={styles.edit}
        >
          <Icon name="edit" />
        </Touchable>
      )}
    >
      <Touchable role="link" onPress={press} style={styles.row}>
        {children}
      </Touchable>
    </Swipeable>
  )
}

const styles = StyleSheet.create({
  row: { outlineOffset: -3 },
  edit: {
    width: 90,
    alignItems: 'center',
    justifyContent: 'center',
    outlineOffset: -3,
    backgroundColor: GOLDEN_YELLOW,
  },
})
