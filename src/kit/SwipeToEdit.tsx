import { type ReactNode, useEffect, useRef, useState } from 'react'
import { StyleSheet } from 'react-native'
import Swipeable, { type SwipeableMethods } from 'react-native-gesture-handler/ReanimatedSwipeable'
import { GOLDEN_YELLOW } from '../text/colours'
import { Icon } from './icons'
import { Touchable } from './Touchable'

const STAYS_OPEN = 5000

interface Props {
  /** Tells a screen reader what is edited. */
  label: string
  onEdit: () => void
  /** Is given what closes the row. */
  children: (close: () => void) => ReactNode
}

/** A row that moves aside for an edit button. The keyboard's focus opens it too. */
export function SwipeToEdit({ label, onEdit, children }: Props) {
  const row = useRef<SwipeableMethods>(null)
  const [isOpen, setIsOpen] = useState(false)
  const close = () => row.current?.close()

  useEffect(() => {
    if (!isOpen) return
    const timer = setTimeout(close, STAYS_OPEN)
    return () => clearTimeout(timer)
  }, [isOpen])

  function edit() {
    close()
    onEdit()
  }

  return (
    <Swipeable
      ref={row}
      overshootRight={false}
      onSwipeableOpen={() => setIsOpen(true)}
      onSwipeableClose={() => setIsOpen(false)}
      renderRightActions={() => (
        <Touchable aria-label={label} onFocus={() => row.current?.openRight()} onPress={edit} style={styles.edit}>
          <Icon name="edit" />
        </Touchable>
      )}
    >
      {children(close)}
    </Swipeable>
  )
}

const styles = StyleSheet.create({
  edit: { width: 90, alignItems: 'center', justifyContent: 'center', backgroundColor: GOLDEN_YELLOW },
})
