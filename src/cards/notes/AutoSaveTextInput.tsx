import { type StyleProp, StyleSheet, type TextStyle, type ViewStyle } from 'react-native'
import { TextInputBox } from '../../kit'
import { GRAY_DARK, GRAY_PAST } from '../../text/colours'
import type { SaveText } from '../../repositories/notes'
import { useSavedText } from './useSavedText'

/** The longest text that the server takes. */
const LONGEST = 65000

export interface AutoSaveTextInputProps {
  /** Names what the text belongs to, as "scene 40 CM note": it is saved there, wherever the user is by then. */
  place: string
  /** What is stored: null when there is nothing, undefined until it has been read. */
  value: string | null | undefined
  onSave: SaveText
  /** How long the user types nothing before the text is saved, in milliseconds. */
  pause?: number
  editable?: boolean
  label?: string
  placeholder?: string
  maxLength?: number
  style?: StyleProp<TextStyle>
  containerStyle?: StyleProp<ViewStyle>
}

/** A text that saves itself. It can't be typed into before it is known what stands there: one letter would replace it. */
export function AutoSaveTextInput({ place, ...props }: AutoSaveTextInputProps) {
  return <Box key={place} place={place} {...props} />
}

function Box({
  place,
  value,
  onSave,
  pause,
  editable = true,
  maxLength = LONGEST,
  label,
  style,
  containerStyle,
  ...props
}: AutoSaveTextInputProps) {
  const [text, type] = useSavedText(place, { value, onSave, pause, editable })
  return (
    <TextInputBox
      {...props}
      aria-label={label}
      multiline
      scrollEnabled={false}
      autoCapitalize="sentences"
      placeholderTextColor={GRAY_PAST}
      value={text}
      maxLength={maxLength}
      onChangeText={type}
      editable={editable && value !== undefined}
      containerStyle={[styles.box, containerStyle]}
      style={[styles.text, style]}
    />
  )
}

const styles = StyleSheet.create({
  box: { marginTop: 10, marginHorizontal: 5 },
  text: { minHeight: 44, color: GRAY_DARK },
})
