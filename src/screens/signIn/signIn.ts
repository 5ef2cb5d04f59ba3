import { setUserContext } from '../../platform/reporting/errorReporting'
import { openDb } from '../../database'
import { singleSignOn } from '../../platform/network/singleSignOn'
import { hydrateStoreFromDb } from '../../store/commands/hydration'
import type { Command } from '../../store/types'
import { login } from '../../sync/user'
import { credentialStorage } from '../../sync/user/credentialStorage'
import { remoteWipe } from '../../sync/user/remoteWipe'
import { authApi, type LoginResult } from '../../sync/server'
import { createUserInDb } from '../../sync/user/users'
import { canChooseEnvironment } from './environments'

// These fail when any of their steps does.

export const signInWithPassword =
  (email: string, password: string): Command<Promise<void>> =>
  async (dispatch) => {
    await dispatch(finishSignIn(await authApi.login(email, password), email))
  }

export const signInWithSingleSignOn = (): Command<Promise<void>> => async (dispatch) => {
  const { code, codeVerifier } = await singleSignOn.authorize()
  const result = await authApi.tavrinIDAuth(code, codeVerifier)
  // What came from one server means nothing to another.
  if (canChooseEnvironment()) await remoteWipe().then(openDb).catch(console.warn)
  await dispatch(finishSignIn(result, result.user.email))
}

/** The user's row comes first: what the syncs store refers to it. */
const finishSignIn =
  (result: LoginResult, email: string): Command<Promise<void>> =>
  async (dispatch) => {
    const [error] = await dispatch(createUserInDb(result))
    if (error) throw error
    // iOS keeps it when the application is deleted: a former owner's PIN would open this installation.
    await credentialStorage.removePin()
    const { user, tokens } = result
    dispatch(login(user, tokens))
    await dispatch(hydrateStoreFromDb())
    setUserContext({ email, id: String(user.id), username: user.username })
    await credentialStorage.setTokens(tokens)
  }
