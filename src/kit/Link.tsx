import { StyleSheet } from 'react-native'
import { openUrl } from '../store/links'
import { BLUE } from '../text/colours'
import { ZelText } from './text'
import { Touchable } from './Touchable'

interface LinkProps {
  children: string
  /** A web address, "tel:" or "mailto:". */
  url: string
}

/** Leads out of the application. */
export function Link({ children, url }: LinkProps) {
  return (
    <Touchable role="link" onPress={() => openUrl(url)} style={styles.link}>
      <ZelText style={styles.text}>{children}</ZelText>
    </Touchable>
  )
}

const styles = StyleSheet.create({
  link: { alignSelf: 'flex-start', paddingVertical: 8 },
  text: { color: BLUE, textDecorationLine: 'underline' },
})
