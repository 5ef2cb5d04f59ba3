import { StyleSheet, View } from 'react-native'
import { ZelText, type ZelTextProps } from './text'

interface FoldedTextProps extends ZelTextProps {
  children: string
  isExpanded: boolean
  /** Told whether one line holds less than the whole text, at first and whenever that may have changed. */
  onMeasure: (isCut: boolean) => void
}

/** One line, or all. Of a text that is cut phones don't tell how long it is: an unseen copy does. */
export function FoldedText({ isExpanded, onMeasure, ...text }: FoldedTextProps) {
  return (
    <View style={styles.folded}>
      <ZelText {...text} numberOfLines={isExpanded ? undefined : 1} />
      <View aria-hidden style={styles.copy}>
        <ZelText {...text} onTextLayout={({ nativeEvent }) => onMeasure(nativeEvent.lines.length > 1)} />
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  // The copy would make the list longer.
  folded: { overflow: 'hidden' },
  copy: { position: 'absolute', top: 0, left: 0, right: 0, opacity: 0, pointerEvents: 'none' },
})
