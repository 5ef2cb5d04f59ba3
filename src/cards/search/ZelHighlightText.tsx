import { StyleSheet, Text, type TextProps } from 'react-native'
import { ZelText } from '../../kit'
import { withoutAccents } from '../../text/accents'

interface ZelHighlightTextProps extends TextProps {
  children?: string | null
  query?: string
}

/** Shows in bold where words begin as those of the query do. */
export function ZelHighlightText({ children, query = '', ...props }: ZelHighlightTextProps) {
  return children && <ZelText {...props}>{highlighted(children, query)}</ZelText>
}

/** The same as a part of a text. */
export function highlighted(text: string, query = '') {
  return splitAtMatches(text, query).map((part, index) =>
    index % 2 === 0 ? (
      part
    ) : (
      <Text key={index} style={styles.bold}>
        {part}
      </Text>
    ),
  )
}

/** Every second part is one that matches, whatever its accents. */
export function splitAtMatches(text: string, query: string): string[] {
  const words = withoutAccents(query).split(/\W+/).filter(Boolean)
  if (words.length === 0) return [text]
  const parts = withoutAccents(text).split(new RegExp(`\\b(${words.join('|')})`, 'i'))
  const composed = text.normalize()
  let end = 0
  return parts.map((part) => composed.slice(end, (end += part.length)))
}

const styles = StyleSheet.create({ bold: { fontFamily: 'NotoSans-Bold' } })
