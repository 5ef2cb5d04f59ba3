import { expect, test } from 'vitest'
import { entries } from '../platform/storage/keyValueStorage.node'
import { login, loggedOut, verifyPin } from '../sync/user'
import type { ServerUser } from '../sync/server/authApi'
import { toggleVisibilityFields } from './choices/fieldVisibility'
import { enableWorkOffline } from './choices/settings'
import { persistor, store } from './store'

const ida = { id: 7, email: 'ida@example.com', username: 'ida', first_name: 'Ida', last_name: 'Lund', phone: '1' }
const tokens = { accessToken: 'secret', expiresOn: '2030-01-01', refreshToken: 'secret' }
const stored = (name: string) => JSON.parse(entries.get(`persist:${name}`) ?? 'null')

test('a log-out leaves the address and the choice of fields, on the device too', async () => {
  persistor.persist()
  await expect.poll(() => persistor.getState().bootstrapped).toBe(true)
  const fresh = store.getState()
  store.dispatch(login(ida as ServerUser, tokens))
  store.dispatch(verifyPin())
  store.dispatch(enableWorkOffline())
  store.dispatch(toggleVisibilityFields('BR', 12, 'CM'))
  await expect.poll(() => stored('MarlowenStore/settings')).toMatchObject({ workOfflineEnabled: true })
  expect([...entries].join()).not.toMatch(/secret|pinVerified/)

  // If the device no longer finds the stored PIN, it shows the sign-in form: another user signs in without a log-out.
  store.dispatch(login(ida as ServerUser, tokens))
  expect(store.getState().settings.workOfflineEnabled).toBe(true)
  store.dispatch(login({ ...ida, id: 8 } as ServerUser, tokens))
  expect(store.getState().settings).toEqual(fresh.settings)

  const { fieldVisibitlity } = store.getState()
  store.dispatch(loggedOut())
  expect(store.getState()).toEqual({ ...fresh, user: { ...fresh.user, email: ida.email }, fieldVisibitlity })
  await persistor.flush()
  expect(stored('MarlowenStore/settings')).toMatchObject({ workOfflineEnabled: false })
  expect(stored('MarlowenStore/fieldVisibitlity')).toEqual(fieldVisibitlity)
  expect([stored('user/id'), stored('user/email')]).toEqual([null, ida.email])
})
