import { captureException, setUserContext } from '../../platform/reporting/errorReporting'
import { biometrics } from '../../platform/device/biometrics'
import { hydrateStoreFromDb } from '../../store/commands/hydration'
import type { Command } from '../../store/types'
import { setTokens, verifyPin } from '../../sync/user'
import { credentialStorage } from '../../sync/user/credentialStorage'
import { startAnalyticsSession } from './analyticsSession'
import { restoreEnvironment } from './environments'

/** Lets in a user who signed in on an earlier run, by biometrics or with the PIN that this gives. Null: sign in anew. */
export const startUnlock = (): Command<Promise<string | null>> => async (dispatch, getState) => {
  await dispatch(restoreEnvironment())
  if (getState().user.id === null) return null

  const tokens = await credentialStorage.getTokens().catch(captureException)
  if (!tokens?.accessToken || !tokens.expiresOn || !tokens.refreshToken) return null
  dispatch(setTokens(tokens))

  const [, pin] = await credentialStorage.getPin()
  if (!pin || !getState().settings.touchIDEnabled) return pin || null
  const isOwner = await biometrics.check().catch(() => false)
  if (!isOwner) return pin
  await dispatch(unlock())
  return null
}

export const unlock = (): Command<Promise<void>> => async (dispatch, getState) => {
  await dispatch(hydrateStoreFromDb())
  const { id, email, username, pinVerified } = getState().user
  // The user may have signed out meanwhile, or typed the last digit again.
  if (id === null || pinVerified) return
  setUserContext({ email, id: String(id), username })
  dispatch(verifyPin())
  dispatch(startAnalyticsSession()).catch(() => {})
}
