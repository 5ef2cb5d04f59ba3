import { expect, test } from 'vitest'
import { User } from '../entities/shows'
import { getManager, startTransaction } from '../database'
import { savePerms } from './storeReplies'

test('rights that arrive when the device has been wiped are dropped', async () => {
  const reply = { results: [{ class: 'Episodics', data: [{ id: 7 }] }], time: '2024-05-01T10:00:00.000Z' }
  const readShows = async () => (await getManager()).query('SELECT api_id FROM episodics')
  await savePerms(reply, [], 1)
  expect(await readShows()).toEqual([])
  await startTransaction((manager) => manager.save(new User({ api_id: 1, username: 'ida', email: 'ida' })))
  await savePerms(reply, [], 1)
  expect(await readShows()).toEqual([{ api_id: 7 }])
})
