import type { ReactNode } from 'react'
import { type StyleProp, View, type ViewStyle } from 'react-native'
import { commonStyles } from '../../kit'
import { CharacterPreviews, type CharacterPreviewsProps } from './CharacterPreviews'

interface CardWithEntityPreviewsProps extends CharacterPreviewsProps {
  headerElement: ReactNode
  containerStyle?: StyleProp<ViewStyle>
}

/** One character in one scene. The header says which, as far as the screen around it doesn't. */
export function CardWithEntityPreviews({ headerElement, containerStyle, ...props }: CardWithEntityPreviewsProps) {
  return (
    <View style={[commonStyles.card, commonStyles.shadow, containerStyle]}>
      {headerElement}
      <CharacterPreviews {...props} />
    </View>
  )
}
