import { useDeferredValue, useLayoutEffect, useRef } from 'react'
import { StyleSheet, View, type ViewStyle } from 'react-native'
import { useRowKey } from '../frames/useRowState'
import { STAYS_OPEN, SwipeButton } from './SwipeButton'
import type * as phones from './SwipeRow'
import { Touchable } from './Touchable'

/**
 * The row and its button lie side by side in a frame. The frame scrolls sideways when the user swipes, or when the
 * button gets the focus. The gesture handlers that phones use would make long lists much slower in browsers.
 * A mouse can't swipe: for a mouse, the styles in `public/index.html` show the button while the mouse is over the row,
 * or while the row has the focus.
 */
export const SwipeRow: typeof phones.SwipeRow = (props) => {
  const { action, label, onAction, staysOpen = STAYS_OPEN, role = 'link', onPress, children } = props
  const rowKey = useRowKey()
  const frame = useRef<View & HTMLElement>(null)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const open = () => frame.current?.scrollTo({ left: frame.current.scrollWidth })
  const close = () => frame.current?.scrollTo({ left: 0, behavior: 'smooth' })
  // The button is out of sight at first. It is rendered after the row, so that the rows of a list appear sooner.
  const hasButton = useDeferredValue(true, false)

  // Closes the row when a `LongList` reuses it for another item. React also runs this effect when a screen that covered
  // the list closes, so the row is closed in that case too.
  useLayoutEffect(() => {
    if (timer.current) frame.current?.scrollTo({ left: 0 })
  }, [rowKey])

  function closeSoon() {
    clearTimeout(timer.current)
    timer.current = setTimeout(closeUnlessFocused, staysOpen)
  }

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
    // Without `tabIndex`, the Tab key would also stop at the frame in Firefox.
    <View ref={frame} tabIndex={-1} style={styles.frame} {...{ dataSet: { row: '' }, onScroll: closeSoon }}>
      <Touchable role={role} onPress={press} style={styles.row}>
        {children}
      </Touchable>
      {hasButton && (
        <SwipeButton
          action={action}
          aria-label={label}
          // After a dialog, the browser doesn't scroll to the control that gets the focus back.
          onFocus={open}
          // Closes the row only after the browser has scrolled to the control that gets the focus.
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
