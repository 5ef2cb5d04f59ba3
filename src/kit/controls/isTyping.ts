import { TextInput } from 'react-native'

/** Whether the keys write into a text. */
export const isTyping = (): boolean => TextInput.State.currentlyFocusedInput() !== null

/** Whether they write into this one, once its window or the application is in front. */
export const hasKeyboard = (input: TextInput | null): boolean => input?.isFocused() === true
