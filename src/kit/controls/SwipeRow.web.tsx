import { useDeferredValue, useLayoutEffect, useRef } from 'react'
import { StyleSheet, View, type ViewStyle } from 'react-native'
import { useRowKey } from '../frames/useRowState'
import { STAYS_OPEN, SwipeButton } from './SwipeButton'
import type * as phones from './SwipeRow'
import { Touchable } from './Touchable'

/**
 * The row and its button lie side by side, and the browser scrolls to the one or the other: by finger, and for the
 * keyboard's focus. Long lists have many such rows, and gestures of our own would take most of the time to draw them.
 * For who uses a mouse, `public/index.html` puts the button on the row that the mouse or the keyboard is at. In Firefox the
 * keyboard would stop at the frame too.
 */
export const SwipeRow: typeof phones.SwipeRow = (props) => {
  const { action, label, onAction, staysOpen = STAYS_OPEN, role = 'link', onPress, children } = props
  const rowKey = useRowKey()
  const frame = useRef<View & HTMLElement>(null)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const close = () => frame.current?.scrollTo({ left: 0, behavior: 'smooth' })
  // Nobody sees it at first: the rows come a frame earlier without it.
  const hasButton = useDeferredValue(true, false)

  // Closed when a long list shows another thing in the same row. And when a list shows again that another screen covered:
  // its effects begin anew.
  useLayoutEffect(() => {
    if (timer.current) frame.current?.scrollTo({ left: 0 })
  }, [rowKey])

  function closeSoon() {
    clearTimeout(timer.current)
    timer.current = setTimeout(closeUnlessFocused, staysOpen)
  }

  /** Who uses the keyboard goes on seeing the button. */
  function closeUnlessFocused() {
    if (!frame.current?.querySelector(':focus-visible')) close()
  }

  function act() {
    close()
    onAction()
  }

  function press() {
    close()
    onPress()
  }

  return (
    <View ref={frame} tabIndex={-1} style={styles.frame} {...{ dataSet: { row: '' }, onScroll: closeSoon }}>
      <Touchable role={role} onPress={press} style={styles.row}>
        {children}
      </Touchable>
      {hasButton && (
        <SwipeButton
          action={action}
          aria-label={label}
          // The browser first scrolls to what gets the focus.
          onBlur={() => setTimeout(close)}
          onPress={act}
          style={styles.button}
        />
      )}
    </View>
  )
}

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
  button: { flexShrink: 0, scrollSnapAlign: 'end' } as ViewStyle,
})
