import type { TextInput } from 'react-native'

export const isTyping = () => Boolean(document.activeElement?.matches('input, textarea'))

export const hasKeyboard = (input: TextInput | null) =>
  input !== null && document.activeElement === (input as unknown as Element)
