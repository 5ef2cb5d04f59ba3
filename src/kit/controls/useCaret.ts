import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react'
import type { TextInput, TextInputProps } from 'react-native'
import { moveCaret } from '../../text/noteTexts'
import { hasKeyboard } from './isTyping'
import { keepCaretAtLimit, selectText, watchSelection } from './keyboard'

/**
 * Keeps the caret between the same letters when another text arrives while the user is in an input of several lines: each
 * platform would put it elsewhere. Gives the input's handlers.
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
