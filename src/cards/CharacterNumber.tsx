import { type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native'
import { t } from '../text/i18n'
import { GRAY_DARK } from '../text/colours'
import { ZelHeader } from '../kit/controls/text'

interface CharacterNumberProps {
  charNum?: string | number | null
  containerStyle?: StyleProp<ViewStyle>
  style?: StyleProp<TextStyle>
}

export function CharacterNumber({ charNum, containerStyle, style }: CharacterNumberProps) {
  return (
    <View style={[styles.badge, containerStyle]}>
      <ZelHeader style={[styles.text, style]}>{charNum || t('nouns.tbd')}</ZelHeader>
    </View>
  )
}

const styles = StyleSheet.create({
  badge: {
    alignItems: 'center',
    justifyContent: 'center',
    height: 17,
    minWidth: 23,
    marginRight: 10,
    paddingHorizontal: 4,
    borderWidth: 1,
    borderColor: GRAY_DARK,
    borderRadius: 5,
  },
  text: { fontSize: 10, textTransform: 'uppercase' },
})
