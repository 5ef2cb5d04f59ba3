import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react'
import type { TextInput, TextInputProps } from 'react-native'
import { moveCaret } from '../../text/noteTexts'
import { hasKeyboard } from './isTyping'
import { keepCaretAtLimit, selectText, watchSelection } from './textFields'

/**
 * Keeps the caret between the same letters when the text of an input with several lines is replaced while the user is
 * in it, for example by a sync. Without this hook, each platform would move the caret to another place. Returns the
 * handlers for the input.
 */
export function useCaret(input: RefObject<TextInput | null>, value: string, props: TextInputProps) {
  const { multiline, onChangeText, onSelectionChange } = props
  const text = useRef(value)
  const selection = useRef({ start: value.length, end: value.length })

  useEffect(() => keepCaretAtLimit(input.current!), [input])

  useEffect(() => {
    if (!multiline || !input.current) return
    return watchSelection(input.current, (present) => void (selection.current = present))
  }, [input, multiline])

  useLayoutEffect(() => {
    const former = text.current
    text.current = value
    if (!multiline || former === value || !hasKeyboard(input.current)) return
    const { start, end } = selection.current
    selection.current = { start: moveCaret(start, former, value), end: moveCaret(end, former, value) }
    selectText(input.current!, selection.current)
  }, [input, multiline, value])

  return {
    onChangeText(typed) {
      text.current = typed
      onChangeText?.(typed)
    },
    onSelectionChange(event) {
      selection.current = event.nativeEvent.selection
      onSelectionChange?.(event)
    },
  } satisfies TextInputProps
}
