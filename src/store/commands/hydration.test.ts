import { expect, test } from 'vitest'
import { fillDatabase } from '../../../tests/database'
import { startTransaction } from '../../database'
import { login } from '../../sync/user'
import type { ServerUser } from '../../sync/server/authApi'
import { hydrateEpisodicData, hydrateStoreFromDb, selectEpisodic } from './hydration'
import { createScriptLocationThunk } from '../lists/scriptLocations'
import { store } from '../store'
import { createVendorThunk } from '../lists/vendors'

test.each([
  ['vendor', createVendorThunk('Acme', 'CM'), () => store.getState().vendors.ids],
  ['location', createScriptLocationThunk('BARN'), () => store.getState().scriptLocations.apiIds],
])('a %s that waited for the end of a sync is listed once', async (_, create, listed) => {
  store.dispatch(login({ id: 7 } as ServerUser, { accessToken: '', expiresOn: '', refreshToken: '' }))
  await store.dispatch(selectEpisodic(1))
  const sync = startTransaction(() => new Promise((resolve) => setTimeout(resolve, 5)))
  const creating = store.dispatch(create)
  await sync
  await store.dispatch(hydrateEpisodicData(1, { Vendors: true }))
  const id = await creating
  expect(listed()).toEqual([id])
})

test('a show that was closed for changes is closed at once, and one that was taken away is gone', async () => {
  await fillDatabase([
    ['episodics', { api_id: 1, read_only: 1 }],
    ['permissions', { api_id: 2, user_id: 7, episodic_id: 1 }],
  ])
  store.dispatch(login({ id: 7 } as ServerUser, { accessToken: '', expiresOn: '', refreshToken: '' }))
  await store.dispatch(hydrateEpisodicData(1, { Episodics: true }))
  expect(store.getState().episodics).toMatchObject({ 1: { read_only: 1 } })

  await startTransaction((manager) => manager.query('DELETE FROM permissions'))
  await store.dispatch(hydrateStoreFromDb())
  expect(store.getState().episodics).toEqual({})
})
