import dayjs from 'dayjs'
import utc from 'dayjs/plugin/utc'
import { captureException, setUserContext } from '../../platform/reporting/errorReporting'
import { takeTurns } from '../../platform/takeTurns'
import { credentialStorage } from './credentialStorage'
import { outcomeOf, type Outcome } from '../outcome'
import { authApi } from '../server/authApi'
import { type AuthCommand, loggedOut, replaceTokens, setTokens, tokensAccepted } from './authState'

dayjs.extend(utc)

/** One change of the stored tokens at a time: a refresh would write again what a log-out is removing. */
const inTurn = takeTurns()

/** The refresh that is under way, by the token that it uses up. */
let running: { refreshToken: string | null; accessToken: Promise<string> } | undefined

/**
 * Gives the access token for the next call to the server: not the one that the server has refused, whatever the device's
 * clock says. It fails when the user logs out meanwhile.
 */
export const refreshTokens =
  (refused?: string): AuthCommand<string> =>
  async (dispatch, getState) => {
    const { accessToken, expiresOn, refreshToken } = getState().tokens
    if (accessToken !== refused && (!expiresOn || !isDue(expiresOn))) return accessToken ?? ''
    if (running && running.refreshToken === refreshToken) return running.accessToken

    const refresh = { refreshToken, accessToken: renew(refused ? replaceTokens : setTokens)(dispatch, getState) }
    running = refresh
    try {
      return await refresh.accessToken
    } finally {
      if (running === refresh) running = undefined
    }
  }

function isDue(expiresOn: string): boolean {
  return !dayjs.utc(expiresOn).subtract(1, 'minute').isAfter(dayjs())
}

const renew =
  (take: typeof setTokens): AuthCommand<string> =>
  async (dispatch, getState) => {
    const { user, tokens } = getState()
    const renewed = await authApi.refreshToken(tokens.refreshToken, user.id)
    return inTurn(async () => {
      if (getState().tokens.refreshToken !== tokens.refreshToken) throw new Error('The user has logged out')
      await credentialStorage.setTokens(renewed)
      dispatch(take(renewed))
      return renewed.accessToken
    })
  }

/**
 * Makes a call that fails with an `AuthTokenError` when the server refuses the token. Then it is made once more with a new
 * one: a device whose clock is slow takes an expired token for a valid one.
 */
export const callServer =
  <Result>(accessToken: string, call: (accessToken: string) => Promise<Result>): AuthCommand<Result> =>
  async (dispatch, getState) => {
    if (!accessToken) throw new Error('Nobody is signed in')
    const before = logOuts
    const callWith = async (token: string) => {
      const result = await call(token)
      if (getState().tokens.failedRefreshAttempts > 0 && logOuts === before) dispatch(tokensAccepted())
      return result
    }
    try {
      return await callWith(accessToken)
    } catch (error) {
      if ((error as Error).name !== 'AuthTokenError' || logOuts !== before) throw error
    }
    return callWith(await refreshTokens(accessToken)(dispatch, getState))
  }

let logOuts = 0

/** How many log-outs there have been since the application started. Work for a user ends quietly when it has changed. */
export const logOutCount = () => logOuts

/** So long a log-out waits for the server. */
const PATIENCE = 60_000

/** Ends when a log-out needn't wait for it any more. */
let exchange: Promise<void> | undefined

/**
 * Work that gives new rows their server ids. Without them, the next user would download these rows once more, and see them
 * twice. So a log-out waits until the work has ended or lets go.
 */
export async function beforeLogOut<Result>(work: (letGo: () => void) => Promise<Result>): Promise<Result> {
  let letGo = () => {}
  exchange = new Promise((resolve) => (letGo = resolve))
  try {
    // A log-out that has already begun comes first.
    await inTurn(async () => {})
    return await work(letGo)
  } finally {
    letGo()
  }
}

/** The user logs out. Nothing happens when, after the waiting, `isWanted` gives false. */
export const logout =
  (isWanted = () => true): AuthCommand<Outcome<true>> =>
  async (dispatch, getState) => {
    const before = logOuts
    let timer: ReturnType<typeof setTimeout> | undefined
    await Promise.race([exchange, new Promise((resolve) => (timer = setTimeout(resolve, PATIENCE)))])
    clearTimeout(timer)
    return logOuts === before && isWanted() ? logOutAtOnce()(dispatch, getState) : [null, true]
  }

/** For the sync itself, which can't wait for its own end. */
export const logOutAtOnce = (): AuthCommand<Outcome<true>> => async (dispatch, getState) => {
  const userId = getState().user.id
  const outcome = await outcomeOf(
    inTurn(async () => {
      // A record that can't be read keeps nobody signed in.
      const tokens = await credentialStorage.getTokens().catch(() => null)
      await credentialStorage.removeTokens()
      await credentialStorage.removePin()
      logOuts++
      exchange = undefined
      dispatch(loggedOut())
      setUserContext(null)
      void authApi.revokeToken(tokens?.refreshToken, userId)
      return true as const
    }),
  )
  if (outcome[0]) captureException(outcome[0])
  return outcome
}
