import { useLayoutEffect, useRef } from 'react'
import { type GestureResponderEvent, StyleSheet, View, type ViewStyle } from 'react-native'
import { GOLDEN_YELLOW } from '../../text/colours'
import { Icon } from '../icons'
import type * as phones from './SwipeToEdit'
import { Touchable } from './Touchable'

const STAYS_OPEN = 5000
/** A mouse that moves less than this presses. */
const SHORTEST_DRAG = 20

/**
 * The row and its button lie side by side, and the browser scrolls to the one or the other: by finger, and for the
 * keyboard's focus. Long lists have many such rows, and gestures of our own would take most of the time to draw them.
 */
export const SwipeToEdit: typeof phones.SwipeToEdit = ({ label, onEdit, onPress, children }) => {
  const frame = useRef<View & HTMLElement>(null)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const pressedAt = useRef<number>(undefined)
  const scrollTo = (left: number) => frame.current?.scrollTo({ left, behavior: 'smooth' })
  const close = () => scrollTo(0)

  // Closed when a long list shows another thing in the same row. And when a list shows again that another screen covered:
  // its effects begin anew.
  useLayoutEffect(() => {
    if (timer.current) frame.current?.scrollTo({ left: 0 })
  }, [label])

  function closeSoon() {
    clearTimeout(timer.current)
    timer.current = setTimeout(close, STAYS_OPEN)
  }

  function edit() {
    close()
    onEdit()
  }

  /** A drag of the mouse ends in a press. Screen readers press without a mouse. */
  function press({ nativeEvent }: GestureResponderEvent) {
    const { clientX } = nativeEvent as unknown as MouseEvent
    const distance = clientX - (pressedAt.current ?? clientX)
    pressedAt.current = undefined
    if (Math.abs(distance) >= SHORTEST_DRAG) return scrollTo(distance < 0 ? BUTTON : 0)
    close()
    onPress()
  }

  return (
    <View ref={frame} style={styles.frame} {...{ onScroll: closeSoon }}>
      <Touchable
        role="link"
        onPressIn={({ nativeEvent }) => (pressedAt.current = nativeEvent.pageX)}
        onPress={press}
        style={styles.row}
      >
        {children}
      </Touchable>
      <Touchable aria-label={label} onBlur={close} onPress={edit} style={styles.edit}>
        <Icon name="edit" />
      </Touchable>
    </View>
  )
}

const BUTTON = 90

const styles = StyleSheet.create({
  frame: {
    flexDirection: 'row',
    overflowX: 'auto',
    overscrollBehaviorX: 'contain',
    scrollSnapType: 'x mandatory',
    scrollbarWidth: 'none',
    userSelect: 'none',
  } as ViewStyle,
  row: { flexGrow: 0, flexShrink: 0, width: '100%', outlineOffset: -3, scrollSnapAlign: 'start' } as ViewStyle,
  edit: {
    flexShrink: 0,
    width: BUTTON,
    alignItems: 'center',
    justifyContent: 'center',
    outlineOffset: -3,
    backgroundColor: GOLDEN_YELLOW,
    scrollSnapAlign: 'end',
  } as ViewStyle,
})
