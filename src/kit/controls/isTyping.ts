import { TextInput } from 'react-native'

/** Whether the keys write into a text. */
export const isTyping = (): boolean => TextInput.State.currentlyFocusedInput() !== null
