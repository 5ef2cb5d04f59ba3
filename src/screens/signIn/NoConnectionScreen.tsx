import { StyleSheet, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { t } from '../../text/i18n'
import { commonStyles, Icon, type IconName, Link, ScrollScreenLayout, ZelHeader, ZelText } from '../../kit'
import { BLUE, RED } from '../../text/colours'
import { contact } from '../../text/contact'

export function NoConnectionScreen() {
  const { supportPhone, supportMail } = contact
  return (
    <>
      <ScrollScreenLayout contentContainerStyle={styles.content}>
        <ZelHeader role="heading" aria-level={1} style={styles.title}>
          {t('screens.noConnection.title')}
        </ZelHeader>
        <ZelText style={styles.text}>{t('screens.noConnection.body')}</ZelText>
        <Contact
          icon="phone"
          title={t('screens.noConnection.callUs')}
          text={supportPhone}
          url={`tel:${supportPhone.replace(/\D/g, '')}`}
          note={t('screens.noConnection.hours')}
        />
        <Contact
          icon="mail"
          title={t('screens.noConnection.emailUs')}
          text={supportMail}
          url={`mailto:${supportMail}`}
        />
      </ScrollScreenLayout>
      <View style={[styles.statusBar, { height: useSafeAreaInsets().top }]} />
    </>
  )
}

interface ContactProps {
  icon: IconName
  title: string
  text: string
  url: string
  note?: string
}

function Contact({ icon, title, text, url, note }: ContactProps) {
  return (
    <View style={[commonStyles.card, commonStyles.shadow, styles.card]}>
      <Icon name={icon} size={28} color={BLUE} />
      <View style={styles.contact}>
        <ZelHeader role="heading" aria-level={2}>
          {title.toUpperCase()}
        </ZelHeader>
        <Link url={url} textStyle={styles.link}>
          {text}
        </Link>
        {note && <ZelText>{note}</ZelText>}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  statusBar: { position: 'absolute', top: 0, left: 0, right: 0, backgroundColor: RED },
  content: { gap: 16 },
  title: { fontSize: 36, lineHeight: 44 },
  text: { marginBottom: 8, fontSize: 16, lineHeight: 25 },
  card: { flexDirection: 'row', gap: 16, padding: 20 },
  contact: { flex: 1 },
  link: { fontSize: 18 },
})
