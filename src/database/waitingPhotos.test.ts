import { beforeEach, expect, test } from 'vitest'
import { closeDb, deleteDb, getManager, insertRow, startTransaction } from './'

beforeEach(deleteDb)

test('a waiting photo of an old database stays with its owner when somebody else writes a caption', async () => {
  const photo = { upload: 1, last_updated_user: 1 }
  await startTransaction((manager) =>
    manager.batch([
      insertRow('pictures', { ...photo, api_id: 5 }),
      insertRow('pictures', { ...photo, api_id: 6 }),
      insertRow('pictures', { ...photo, api_id: 7, id: 'known' }),
    ]),
  )
  await closeDb()
  await startTransaction((manager) => manager.query('UPDATE pictures SET last_updated_user = 2'))
  const owners = await (
    await getManager()
  ).query('SELECT api_id, user_id FROM upload_owners JOIN pictures ON id = picture_id ORDER BY api_id')
  expect(owners).toEqual([5, 6, 7].map((api_id) => ({ api_id, user_id: 1 })))
})
