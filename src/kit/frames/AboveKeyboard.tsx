import { useSyncExternalStore } from 'react'
import { Keyboard, KeyboardAvoidingView, type KeyboardAvoidingViewProps } from 'react-native'
import { isIos } from '../../platform/device/system'

/** Ends above the keyboard. */
export function AboveKeyboard(props: Omit<KeyboardAvoidingViewProps, 'behavior' | 'enabled'>) {
  const isKeyboardShown = useSyncExternalStore(watchKeyboard, () => Keyboard.isVisible())
  // On Android the library's view may keep some room for a keyboard that has gone. On iOS it moves with the keyboard, and
  // must be ready before that shows.
  return <KeyboardAvoidingView behavior="padding" enabled={isIos || isKeyboardShown} {...props} />
}

function watchKeyboard(tell: () => void) {
  const events = (['keyboardDidShow', 'keyboardDidHide'] as const).map((name) => Keyboard.addListener(name, tell))
  return () => events.forEach((event) => event.remove())
}
