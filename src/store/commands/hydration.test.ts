import { expect, test } from 'vitest'
import { startTransaction } from '../../database'
import { login } from '../../sync/user'
import type { ServerUser } from '../../sync/server/authApi'
import { hydrateEpisodicData, selectEpisodic } from './hydration'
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
