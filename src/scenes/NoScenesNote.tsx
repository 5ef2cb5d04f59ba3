import { StyleSheet, View } from 'react-native'
import { useTranslation } from 'react-i18next'
import { Touchable, ZelText } from '../kit'
import { openUrl } from '../store/links'
import { BLUE } from '../text/colours'
import { contact } from '../text/contact'

/** Tells where scenes come from. */
export function NoScenesNote() {
  const { t } = useTranslation()
  return (
    <View style={styles.note}>
      <ZelText>{t('scenes.noneWeb')}</ZelText>
      <Link text={`${contact.productSite}.`} url={`https://${contact.productSite}`} />
      <ZelText style={styles.second}>{t('scenes.noneEmail')}</ZelText>
      <Link text={`${contact.supportMail}.`} url={`mailto:${contact.supportMail}`} />
    </View>
  )
}

function Link({ text, url }: { text: string; url: string }) {
  return (
    <Touchable role="link" onPress={() => openUrl(url)} style={styles.link}>
      <ZelText style={styles.linkText}>{text}</ZelText>
    </Touchable>
  )
}

const styles = StyleSheet.create({
  note: { padding: 16 },
  second: { marginTop: 12 },
  link: { alignSelf: 'flex-start', paddingVertical: 8 },
  linkText: { color: BLUE, textDecorationLine: 'underline' },
})
