import { StyleSheet } from 'react-native'
import { t } from '../../text/i18n'
import { Icon, WhiteButton, ZelText } from '../../kit'
import { useBackKey } from '../../kit/frames/useBackKey'
import { useNavigate } from '../../routes/useNavigate'
import { WHITE } from '../../text/colours'
import { SignedOutPage } from './SignedOutPage'
import { Title } from './controls'

export function ForgotPasswordEmailSentScreen() {
  const navigate = useNavigate()
  const signIn = () => navigate('SignIn')
  useBackKey(signIn)

  const button = <WhiteButton onPress={signIn}>{t('screens.ForgotPasswordEmailSent.login').toUpperCase()}</WhiteButton>
  return (
    <SignedOutPage footer={button}>
      <Icon name="mail" size={72} strokeWidth={1.5} color={WHITE} />
      <Title style={styles.title}>{t('screens.ForgotPasswordEmailSent.header')}</Title>
      <ZelText style={styles.text}>{t('screens.ForgotPasswordEmailSent.text')}</ZelText>
    </SignedOutPage>
  )
}

const styles = StyleSheet.create({
  title: { marginTop: 12, marginBottom: 24 },
  text: { fontSize: 16, lineHeight: 25, color: WHITE },
})
