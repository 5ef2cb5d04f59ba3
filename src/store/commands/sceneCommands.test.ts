import { expect, test } from 'vitest'
import { Scene } from '../../entities/scenesAndCharacters'
import { Episodic, Permission, Production, ProdPermission } from '../../entities/shows'
import { startTransaction } from '../../database'
import { login } from '../../sync/user'
import type { ServerUser } from '../../sync/server/authApi'
import { selectProductions } from '../lists/episodics'
import { hydrateStoreFromDb, selectEpisodic } from './hydration'
import { getScenesFromDb } from './sceneCommands'
import { store } from '../store'

test('a new scene is listed, omitted ones are not, and the other records stay as they are', async () => {
  await startTransaction(async (manager) => {
    const user = { user_id: 7, perm_id: 1 }
    const rows = [
      new Episodic({ api_id: 1 }),
      new Permission({ api_id: 1, user_id: 7, episodic_id: 1 }),
      new Production({ api_id: 2, episodic_id: 1 }),
      new ProdPermission({ ...user, api_id: 1, prod_id: 2 }),
      new Scene({ api_id: 3, prod_id: 2, name: '1' }),
      new Scene({ api_id: 4, prod_id: 2, name: '2', omit: 1 }),
    ]
    for (const row of rows) await manager.save(row)
  })
  store.dispatch(login({ id: 7 } as ServerUser, { accessToken: '', expiresOn: '', refreshToken: '' }))
  await store.dispatch(hydrateStoreFromDb())
  await store.dispatch(selectEpisodic(1))
  store.dispatch(selectProductions([2]))

  const read = () => store.dispatch(getScenesFromDb())
  await read()
  const former = store.getState().scenesById
  await startTransaction((manager) => manager.save(new Scene({ api_id: 5, prod_id: 2, name: '3' })))
  await read()
  expect(store.getState()).toMatchObject({ sceneIndex: { ids: [3, 5] } })
  expect(store.getState().scenesById[4]).toBe(former[4])
})
