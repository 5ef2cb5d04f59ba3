import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { t } from '../../text/i18n'
import type { LoginError } from '../../platform/reporting/appErrors'
import { captureException } from '../../platform/reporting/errorReporting'
import { SearchableModal, WhiteButton, ZelText } from '../../kit'
import { useNavigate } from '../../routes/useNavigate'
import { SignOnClosed } from '../../platform/network/singleSignOn'
import { useAppDispatch, useUserSelectedEnvironment } from '../../store/accessors'
import { openRootModal } from '../../store/rootModal'
import { useIsConnected } from '../../store/useIsConnected'
import { outcomeOf } from '../../sync/outcome'
import { WHITE } from '../../text/colours'
import { reasonOf } from '../../text/reasonOf'
import { SignedOutPage } from './SignedOutPage'
import { NoConnectionButton } from './controls'
import { canChooseEnvironment, environments, selectEnvironment } from './environments'
import { signInWithSingleSignOn } from './signIn'
import { Welcome } from './Welcome'

export function SingleSignOnForm() {
  const navigate = useNavigate()
  const dispatch = useAppDispatch()
  const isConnected = useIsConnected()
  const [isLoading, setIsLoading] = useState(false)

  async function submit() {
    setIsLoading(true)
    const [error] = await outcomeOf(dispatch(signInWithSingleSignOn()))
    setIsLoading(false)
    if (error) fail(error)
    else navigate('CreatePin')
  }

  function fail(error: Error) {
    captureException(error)
    if ((error as LoginError).status === 404) navigate('RegisterWithMarlowen')
    else if (!(error instanceof SignOnClosed)) {
      dispatch(openRootModal({ title: t('actions.error'), message: reasonOf(error, t('actions.loginFailed')) }))
    }
  }

  const button = (text: string, onPress: () => void) =>
    isConnected ? (
      <WhiteButton isLoading={isLoading} onPress={onPress}>
        {text}
      </WhiteButton>
    ) : (
      <NoConnectionButton />
    )
  return (
    <SignedOutPage
      isConnected={isConnected}
      footer={canChooseEnvironment() && <EnvironmentPicker disabled={isLoading} />}
    >
      <Welcome />
      <View style={styles.choices}>
        <Question>{t('screens.signIn.requireTavrinIDLogin')}</Question>
        {button(t('screens.signIn.loginWithOrvane'), submit)}
        <Question>{t('screens.signIn.noOrvaneTavrinIDAccount')}</Question>
        {button(t('screens.signIn.claimOrvaneAccount'), () => navigate('ClaimAccount'))}
      </View>
    </SignedOutPage>
  )
}

const Question = ({ children }: { children: string }) => (
  <ZelText allowFontScaling={false} style={styles.question}>
    {children}
  </ZelText>
)

function EnvironmentPicker({ disabled }: { disabled: boolean }) {
  const dispatch = useAppDispatch()
  const selected = useUserSelectedEnvironment()
  return (
    <SearchableModal
      label={t('screens.signIn.envs').toUpperCase()}
      placeholder={t('screens.signIn.SelectEnv')}
      options={environments}
      value={environments.find(({ label }) => label === selected)?.value ?? null}
      onChange={(value) => dispatch(selectEnvironment(Number(value)))}
      disabled={disabled}
    />
  )
}

const styles = StyleSheet.create({
  choices: { gap: 16, marginTop: 20 },
  question: { marginTop: 16, fontSize: 18, lineHeight: 26, color: WHITE },
})
