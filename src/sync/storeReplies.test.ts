import { expect, test } from 'vitest'
import { fillDatabase, readAll } from '../../tests/database'
import { User } from '../entities/shows'
import { getManager, startTransaction } from '../database'
import { savePerms, saveServerIds } from './storeReplies'
import { getUpdatedData, SentChanges } from './upload/changeSet'

test('rights that arrive when the device has been wiped are dropped', async () => {
  const reply = { results: [{ class: 'Episodics', data: [{ id: 7 }] }], time: '2024-05-01T10:00:00.000Z' }
  const readShows = async () => (await getManager()).query('SELECT api_id FROM episodics')
  await savePerms(reply, [], 1)
  expect(await readShows()).toEqual([])
  await startTransaction((manager) => manager.save(new User({ api_id: 1, username: 'ida', email: 'ida' })))
  await savePerms(reply, [], 1)
  expect(await readShows()).toEqual([{ api_id: 7 }])
})

test('rows that come back with one server id become one; of a tag that was added again the first is not deleted', async () => {
  const tag = { prod_id: 1, picture_id: '7', scene_id: 5, dirty: 1 }
  const ids = ['sent', 'again', 'other']
  await fillDatabase(ids.map((id) => ['picture_scenes', { ...tag, id }]))
  const sent = new SentChanges(await getUpdatedData(1))
  await startTransaction((manager) => manager.query(`DELETE FROM picture_scenes WHERE id = 'sent'`))
  await saveServerIds({ PictureScenes: ids.map((id) => ({ id, api_id: 3 })) }, sent, 1)
  expect(await readAll('picture_scenes')).toMatchObject([{ id: 'other', api_id: 3, dirty: null }])
  expect(await readAll('deleted')).toEqual([])
})
