import { beforeEach, expect, test, vi } from 'vitest'
import { Episodic } from '../../entities/shows'
import { getManager } from '../../database'
import { replaceSetting } from '../../platform/buildSettings'
import { replaceNetwork } from '../../platform/network/httpFetch.node'
import { entries, secureStorage } from '../../platform/storage/secureStorage.node'
import { store } from '../../store/store'
import type { AppDispatch } from '../../store/types'
import { getVisitorAndAccountInfo } from './analyticsSession'
import { isEmailAddress } from './emailAddress'
import { signInWithPassword, signInWithSingleSignOn } from './signIn'

const ida = { id: 7, email: 'ida@example.com', username: 'ida', first_name: 'Ida', last_name: 'Lund', phone: '' }
const reply = { user: ida, access_token: 'a', expires_on: '2030-01-01', refresh_token: 'r' }

beforeEach(() => {
  vi.restoreAllMocks()
  replaceSetting('AUTH_URL', 'https://server.example/')
  replaceSetting('TAVRIN_ID_TOKEN_ENDPOINT', 'https://server.example/token')
  replaceNetwork(async () => Response.json(reply))
})

const ways = [
  ['password', signInWithPassword(ida.email, 'secret')],
  ['single sign-on', signInWithSingleSignOn()],
] as const

test.each(ways)('by %s: each step has what it needs of the one before', async (_, signIn) => {
  const steps: string[] = []
  const dispatch = ((action: Parameters<AppDispatch>[0]) => {
    if (typeof action === 'function') return action(dispatch, store.getState, {} as never)
    steps.push(action.type)
    return store.dispatch(action)
  }) as AppDispatch
  vi.spyOn(secureStorage, 'set').mockImplementation(async (name) => void steps.push(name))
  entries.set('Marlowen_pin', 'of the former user')

  await dispatch(signIn)
  const order = ['CREATE_USER_IN_DB_SUCCESS', '[Auth] LOGIN', '[Episodic] List Success', 'Marlowen_tokens']
  expect(steps.filter((step) => order.includes(step))).toEqual(order)
  expect(entries.size).toBe(0)
  expect(await (await getManager()).query('SELECT api_id, username FROM users')).toEqual([
    { api_id: 7, username: 'ida' },
  ])
})

test.each(ways)('by %s: a step that fails is a failed sign-in', async (_, signIn) => {
  vi.spyOn(secureStorage, 'set').mockRejectedValue(new Error('locked'))
  await expect(store.dispatch(signIn)).rejects.toThrow('locked')
  replaceNetwork(async () => new Response('No access', { status: 404 }))
  await expect(store.dispatch(signIn)).rejects.toMatchObject({ status: 404, message: 'No access' })
})

test.each([
  ['ida@example.com', true],
  ["o'hara+set.2@costume-dept.example.com", true],
  ['ida@[127.0.0.1]', true],
  ['ida@[127.0.0.256]', false],
  ['ida@example.com ', false],
  ['ida@example', false],
  ['ida@-example.com', false],
  ['ida.@example.com', false],
])('%s is an email address: %s', (text, isAddress) => expect(isEmailAddress(text)).toBe(isAddress))

test.each([
  ['https://api.example.com/index.php', 'PRODUCTION'],
  ['https://www.example.com/', 'PRODUCTION'],
  ['https://dev.example.com/', 'DEVELOPMENT'],
  ['https://staging.example.com/', 'STAGE'],
  ['', 'LOCAL'],
])('analytics name the account by show and server: %s', (url, label) => {
  replaceSetting('AUTH_URL', url)
  const { user } = store.getState()
  const film = new Episodic({ api_id: 12, series_title: 'Paper Boats', account_id: null, is_feature: 1 })
  const { account, visitor } = getVisitorAndAccountInfo(user, film, [3, 4], ['HA'])
  expect(account).toMatchObject({ id: `VKD_12_${label}`, data: { 'VK SAP account_id': 12, 'shoot type': 'Feature' } })
  expect(visitor.data).toMatchObject({ prod_id: '3, 4', hair: true, costume: false })
  expect(getVisitorAndAccountInfo(user, null, [], []).account.id).toBe(`VKD__${label}`)
})
