import { combineReducers, configureStore } from '@reduxjs/toolkit'
import dayjs from 'dayjs'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { AuthTokenError } from '../../platform/reporting/appErrors'
import { captureMessage, setUserContext } from '../../platform/reporting/errorReporting'
import { sent as reports } from '../../platform/reporting/errorService.node'
import { replaceNetwork } from '../../platform/network/httpFetch.node'
import { replaceSetting } from '../../platform/buildSettings'
import { entries, secureStorage } from '../../platform/storage/secureStorage.node'
import { credentialStorage } from './credentialStorage'
import type { ServerUser } from '../server/authApi'
import {
  callServer,
  login,
  logout,
  logOutCount,
  refreshAttemptFailed,
  refreshTokens,
  setTokens,
  tokensReducer,
  userReducer,
  verifyPin,
} from './'

const now = '2030-01-01T10:00:00Z'
const ida = { id: 7, email: 'ida@example.com', username: 'ida', first_name: 'Ida', last_name: 'Lund', phone: '1' }
const heldUntil = (expiresOn: string) => ({ accessToken: 'a1', expiresOn, refreshToken: 'r1' })
const due = heldUntil('2030-01-01 10:01:00')
const renewed = { accessToken: 'a2', expiresOn: '2030-01-01 11:00:00', refreshToken: 'r2' }

let requests: Request[]
let answers: ((response: Response) => void)[]

const makeStore = () => configureStore({ reducer: combineReducers({ user: userReducer, tokens: tokensReducer }) })
let store: ReturnType<typeof makeStore>

const renew = () =>
  Response.json({ access_token: 'a2', expires_on: renewed.expiresOn, refresh_token: 'r2', user: { id: 9 } })

async function signIn(tokens = due) {
  store.dispatch(login(ida as ServerUser, tokens))
  store.dispatch(verifyPin())
  await credentialStorage.setTokens(tokens)
  await credentialStorage.setPin('1234')
}

beforeEach(() => {
  vi.useFakeTimers({ now: dayjs(now).valueOf(), toFake: ['Date'] })
  replaceSetting('AUTH_URL', 'https://server.example/')
  requests = []
  answers = []
  replaceNetwork((request) => {
    requests.push(request)
    return new Promise((resolve) => answers.push(resolve))
  })
  entries.clear()
  store = makeStore()
})

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

describe('refreshing tokens', () => {
  test.each([
    ['2030-01-01 10:01:01', false],
    ['2030-01-01T12:01:01+02:00', false],
    ['2030-01-01 10:01:00', true],
    ['2030-01-01 09:00:00', true],
  ])('a token that ends at %s is due: %s', async (expiresOn, isDue) => {
    await signIn(heldUntil(expiresOn))
    const token = store.dispatch(refreshTokens())
    await expect.poll(() => requests).toHaveLength(isDue ? 1 : 0)
    answers[0]?.(renew())
    await expect(token).resolves.toBe(isDue ? 'a2' : 'a1')
  })

  test('overlapping calls share one refresh, which is stored and forgives former failures', async () => {
    await signIn()
    store.dispatch(refreshAttemptFailed())
    store.dispatch(refreshAttemptFailed())
    const tokens = Promise.all(Array.from({ length: 11 }, () => store.dispatch(refreshTokens())))
    await expect.poll(() => answers).toHaveLength(1)
    answers[0]!(renew())
    expect(new Set(await tokens)).toEqual(new Set(['a2']))
    expect(requests).toHaveLength(1)
    expect(store.getState().tokens).toEqual({ ...renewed, failedRefreshAttempts: 0 })
    expect(await credentialStorage.getTokens()).toEqual(renewed)
  })

  test('a full storage signs nobody out', async () => {
    await signIn()
    vi.spyOn(secureStorage, 'set').mockRejectedValue(new DOMException('No room', 'QuotaExceededError'))
    const token = store.dispatch(refreshTokens())
    await expect.poll(() => answers).toHaveLength(1)
    answers[0]!(renew())
    await expect(token).resolves.toBe('a2')
    expect(store.getState().tokens).toMatchObject(renewed)
  })

  test('after a refusal the tokens are as they were, and the next call tries again', async () => {
    await signIn()
    for (const attempt of [1, 2]) {
      const token = store.dispatch(refreshTokens())
      await expect.poll(() => answers).toHaveLength(attempt)
      answers.at(-1)!(new Response('Expired', { status: 401 }))
      await expect(token).rejects.toMatchObject({ name: 'AuthTokenError', message: 'Expired' })
    }
    expect(store.getState().tokens).toEqual({ ...due, failedRefreshAttempts: 0 })
  })

  test('without a refresh token the user has to sign in again', async () => {
    await signIn({ ...due, refreshToken: undefined as unknown as string })
    await expect(store.dispatch(refreshTokens())).rejects.toMatchObject({ name: 'AuthTokenError' })
  })

  test('a refresh that ends after a log-out leaves no trace, even when another user has signed in', async () => {
    await signIn()
    const token = store.dispatch(refreshTokens())
    await expect.poll(() => answers).toHaveLength(1)
    await store.dispatch(logout())
    const next = { ...due, accessToken: 'b1', refreshToken: 's1' }
    await signIn(next)
    answers[0]!(renew())
    await expect(token).rejects.toThrow('logged out')
    expect(store.getState().tokens).toMatchObject(next)
    expect(await credentialStorage.getTokens()).toEqual(next)
  })

  test('a log-out that begins while fresh tokens are being stored removes them', async () => {
    await signIn()
    const { set } = secureStorage
    let leaving: unknown
    vi.spyOn(secureStorage, 'set').mockImplementationOnce(async (name, value) => {
      leaving = store.dispatch(logout())
      await new Promise((resolve) => setTimeout(resolve, 5))
      await set(name, value)
    })
    const token = store.dispatch(refreshTokens())
    await expect.poll(() => answers).toHaveLength(1)
    answers[0]!(renew())
    await token
    await leaving
    expect(entries.size).toBe(0)
    expect(store.getState().tokens.accessToken).toBeNull()
  })
})

test('calls that are refused together share one new token; none is made again once the user has left', async () => {
  await signIn(heldUntil('2030-01-01 12:00:00'))
  const tokens: string[] = []
  const call = async (token: string) => {
    tokens.push(token)
    if (token === 'a1') throw new AuthTokenError('Expired')
  }
  const calls = Promise.all([store.dispatch(callServer('a1', call)), store.dispatch(callServer('a1', call))])
  await expect.poll(() => answers).toHaveLength(1)
  answers[0]!(renew())
  await calls
  expect(tokens).toEqual(['a1', 'a1', 'a2', 'a2'])

  const refusedAfterLogout = async (token: string) => {
    tokens.push(token)
    await store.dispatch(logout())
    await signIn()
    throw new AuthTokenError('Expired')
  }
  await expect(store.dispatch(callServer('a2', refusedAfterLogout))).rejects.toThrow('Expired')
  expect(tokens).toHaveLength(5)
})

test('a call that works at once ends a row of failures', async () => {
  await signIn(heldUntil('2030-01-01 12:00:00'))
  store.dispatch(refreshAttemptFailed())
  await store.dispatch(callServer('a1', async () => 'done'))
  expect(store.getState().tokens.failedRefreshAttempts).toBe(0)
})

describe('logging out', () => {
  const everythingGone = () => {
    expect(entries.size).toBe(0)
    const { user, tokens } = store.getState()
    expect(user).toMatchObject({ id: null, email: ida.email, username: '', pinVerified: false })
    expect(tokens).toEqual({ accessToken: null, expiresOn: null, refreshToken: null, failedRefreshAttempts: 0 })
  }

  test('forgets the user everywhere and revokes the token without waiting for it', async () => {
    await signIn()
    setUserContext({ id: '7', email: ida.email, username: ida.username })
    const before = logOutCount()
    await expect(store.dispatch(logout())).resolves.toEqual([null, true])
    everythingGone()
    expect(logOutCount()).toBe(before + 1)
    captureMessage('later')
    expect(reports.at(-1)!.user).toBeNull()
    await expect.poll(() => requests).toHaveLength(1)
    expect(await requests[0]!.json()).toEqual({ refresh_token: 'r1', user_id: 7 })
  })

  test.each([
    ['there is none', () => entries.delete('Marlowen_tokens')],
    ['it is damaged', () => entries.set('Marlowen_tokens', '{"accessToken')],
    ['the storage refuses', () => vi.spyOn(secureStorage, 'get').mockRejectedValue(new Error('locked'))],
  ])('works without a readable token record: %s', async (_, damage) => {
    await signIn()
    damage()
    await expect(store.dispatch(logout())).resolves.toEqual([null, true])
    everythingGone()
  })

  test('stops when the tokens can not be removed, but not for the PIN', async () => {
    await signIn()
    const before = logOutCount()
    const failing = (entry: string) =>
      vi.spyOn(secureStorage, 'remove').mockImplementation(async (name) => {
        if (name === entry) throw new Error('refused')
      })
    failing('Marlowen_tokens')
    await expect(store.dispatch(logout())).resolves.toEqual([new Error('refused')])
    expect(store.getState().user.id).toBe(7)
    expect(logOutCount()).toBe(before)

    failing('Marlowen_pin')
    await expect(store.dispatch(logout())).resolves.toEqual([null, true])
    expect(store.getState().user.id).toBeNull()
  })
})

test('tokens that come back from the secure storage count as new', () => {
  store.dispatch(refreshAttemptFailed())
  store.dispatch(setTokens(renewed))
  expect(store.getState().tokens).toEqual({ ...renewed, failedRefreshAttempts: 0 })
})
