import { expect, test, vi } from 'vitest'
import { Scene } from '../../entities/scenesAndCharacters'
import { Episodic, Permission, Production, ProdPermission } from '../../entities/shows'
import { startTransaction } from '../../database'
import { login } from '../../sync/user'
import type { ServerUser } from '../../sync/server/authApi'
import { selectProductions } from '../lists/episodics'
import { hydrateStoreFromDb, selectEpisodic } from './hydration'
import { getScenesFromDb, listFoundScenes } from './sceneCommands'
import { store } from '../store'

const listed = () => store.getState().sceneIndex.ids

test('a search that is quicker than the first reading of the scenes finds them', async () => {
  await startTransaction(async (manager) => {
    const user = { user_id: 7, perm_id: 1 }
    const rows = [
      new Episodic({ api_id: 1 }),
      new Permission({ api_id: 1, user_id: 7, episodic_id: 1 }),
      new Production({ api_id: 2, episodic_id: 1 }),
      new ProdPermission({ ...user, api_id: 1, prod_id: 2 }),
      new Scene({ api_id: 3, prod_id: 2, name: '1' }),
      new Scene({ api_id: 4, prod_id: 2, name: '2' }),
    ]
    for (const row of rows) await manager.save(row)
  })
  store.dispatch(login({ id: 7 } as ServerUser, { accessToken: '', expiresOn: '', refreshToken: '' }))
  await store.dispatch(hydrateStoreFromDb())
  await store.dispatch(selectEpisodic(1))
  store.dispatch(selectProductions([2]))

  const reading = store.dispatch(getScenesFromDb())
  store.dispatch(listFoundScenes([4]))
  await reading
  expect(listed()).toEqual([4])
  store.dispatch(listFoundScenes(null))
  await vi.waitFor(() => expect(listed()).toEqual([3, 4]))
})

test('a new scene is listed, but not among what a search has found, and the other records stay as they are', async () => {
  const add = async (scene: Scene) => {
    await startTransaction((manager) => manager.save(scene))
    await store.dispatch(getScenesFromDb())
  }
  const former = store.getState().scenesById
  await add(new Scene({ api_id: 5, prod_id: 2, name: '3' }))
  expect(listed()).toEqual([3, 4, 5])
  store.dispatch(listFoundScenes([4]))
  await add(new Scene({ api_id: 6, prod_id: 2, name: '4' }))
  expect(listed()).toEqual([4])
  expect(store.getState().scenesById[4]).toBe(former[4])
})
