import { useEffect, useState } from 'react'
import { useAppDispatch } from '../store/accessors'
import { logout } from '../sync/auth'
import { EnterPin } from './EnterPin'
import { restoreEnvironment, usesSingleSignOn } from './environments'
import { LoginForm } from './LoginForm'
import { SingleSignOnForm } from './SingleSignOnForm'
import { startUnlock } from './unlock'

/** Where every start and every log-out leads: a user whom the device knows types the PIN, others sign in. */
export function SignInScreen() {
  const dispatch = useAppDispatch()
  const [savedPin, setSavedPin] = useState<string | null>(null)

  useEffect(() => void dispatch(startUnlock()).then(setSavedPin), [dispatch])

  async function forgetPin() {
    await dispatch(logout())
    await dispatch(restoreEnvironment())
    setSavedPin(null)
  }

  if (savedPin) return <EnterPin savedPin={savedPin} onForgotten={forgetPin} />
  return usesSingleSignOn() ? <SingleSignOnForm /> : <LoginForm />
}
