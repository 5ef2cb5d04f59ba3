import { useEffect, useState } from 'react'
import { captureException } from '../../platform/reporting/errorReporting'
import { useAppDispatch, useUserId } from '../../store/accessors'
import { logOutOrAsk } from '../../store/commands/dialogs'
import { logout } from '../../sync/user'
import { EnterPin } from './EnterPin'
import { restoreEnvironment, usesSingleSignOn } from './environments'
import { LoginForm } from './LoginForm'
import { SignedOutPage } from './SignedOutPage'
import { SingleSignOnForm } from './SingleSignOnForm'
import { startUnlock } from './unlock'

/** Where every start and every log-out leads: a user whom the device knows types the PIN, others sign in. */
export function SignInScreen() {
  const dispatch = useAppDispatch()
  const hasUser = useUserId() !== null
  const [savedPin, setSavedPin] = useState<string | null>()

  useEffect(() => {
    dispatch(startUnlock()).then(setSavedPin, (error) => {
      captureException(error)
      setSavedPin(null)
    })
  }, [dispatch])

  async function forgetPin() {
    await dispatch(logout())
    await dispatch(restoreEnvironment())
    setSavedPin(null)
  }

  if (savedPin) return <EnterPin savedPin={savedPin} onForgotten={() => dispatch(logOutOrAsk(forgetPin))} />
  // Nobody should think that they must sign in again, however short the moment.
  if (hasUser && savedPin === undefined) return <SignedOutPage>{null}</SignedOutPage>
  return usesSingleSignOn() ? <SingleSignOnForm /> : <LoginForm />
}
