import { StyleSheet } from 'react-native'
import { GRAY_DARK, GRAY_LIGHT, RED, WHITE } from '../../text/colours'

export const formControlStyles = StyleSheet.create({
  container: { marginTop: 40 },
  flat: { marginTop: 0 },
  label: { marginBottom: 11, textTransform: 'uppercase' },
  box: { borderWidth: 1, borderRadius: 10, paddingHorizontal: 15, backgroundColor: WHITE },
  disabled: { backgroundColor: GRAY_LIGHT },
  input: { minHeight: 52, color: GRAY_DARK, textAlignVertical: 'center' },
  textArea: { minHeight: 80, color: GRAY_DARK },
  lines: { paddingVertical: 10 },
  readOnly: { padding: 10, fontSize: 16 },
  error: { marginTop: 5, color: RED },
})
