import { useState } from 'react'
import { StyleSheet } from 'react-native'
import { t } from '../../text/i18n'
import { WhiteButton } from '../../kit'
import { useNavigate } from '../../routes/useNavigate'
import { authApi } from '../../sync/server'
import { RED } from '../../text/colours'
import { AuthTextInput } from './AuthTextInput'
import { SignedOutPage } from './SignedOutPage'
import { Title } from './controls'

export function ForgotPasswordScreen() {
  const navigate = useNavigate()
  const [email, setEmail] = useState('')
  const [hasFailed, setHasFailed] = useState(false)
  const [isLoading, setIsLoading] = useState(false)

  function change(text: string) {
    setHasFailed(false)
    setEmail(text)
  }

  async function submit() {
    if (!email || isLoading) return
    setIsLoading(true)
    const [error] = await authApi.forgotPassword(email)
    setIsLoading(false)
    if (error) setHasFailed(true)
    else navigate('ForgotPasswordEmailSent')
  }

  const button = (
    <WhiteButton disabled={!email} isLoading={isLoading} textStyle={hasFailed && styles.failed} onPress={submit}>
      {t(hasFailed ? 'screens.forgotPassword.error' : 'screens.forgotPassword.submit').toUpperCase()}
    </WhiteButton>
  )
  return (
    <SignedOutPage hasBackButton footer={button}>
      <Title style={styles.title}>{t('screens.forgotPassword.header')}</Title>
      <AuthTextInput
        autoFocus
        label={t('screens.forgotPassword.emailLabel')}
        placeholder={t('screens.forgotPassword.emailPlaceholder')}
        value={email}
        onChangeText={change}
        inputMode="email"
        autoComplete="username"
        returnKeyType="go"
        blurOnSubmit={false}
        onSubmitEditing={submit}
      />
    </SignedOutPage>
  )
}

const styles = StyleSheet.create({
  title: { marginBottom: 30 },
  failed: { color: RED },
})
