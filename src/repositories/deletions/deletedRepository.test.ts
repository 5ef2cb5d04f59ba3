import { beforeEach, expect, test } from 'vitest'
import { deleteDb, getManager, insertRow, startTransaction } from '../../database'
import { DeletedRepository } from './'

const USER = 5

beforeEach(async () => {
  await deleteDb()
  await startTransaction((manager) =>
    manager.batch([
      insertRow('change_scenes', { id: 'synced', api_id: 512, prod_id: 11, change_id: '1', scene_id: 1 }),
      insertRow('change_scenes', { id: 'new', prod_id: 11, change_id: '1', scene_id: 1 }),
      insertRow('change_scenes', { id: 'other', api_id: 513, prod_id: 11, change_id: '1', scene_id: 1 }),
      insertRow('changes', { id: 'change', api_id: 3, prod_id: 11, char_id: 1 }),
      insertRow('changes_search', { id: 'change' }),
      insertRow('pictures', { id: 'photo', api_id: 9, episodic_id: 1 }),
    ]),
  )
})

const destroy = (className: string, ids: string[], byProduction: boolean) =>
  startTransaction((manager) => new DeletedRepository(manager).destroyAll(className, ids, USER, byProduction))

async function readAll(table: string) {
  return (await getManager()).query(`SELECT * FROM ${table}`)
}

test('rows are deleted, and logged when the server knows them', async () => {
  expect(await destroy('ChangeScenes', ['synced', 'new', 'unknown'], true)).toHaveLength(2)
  expect(await readAll('change_scenes')).toMatchObject([{ id: 'other' }])
  expect(await readAll('deleted')).toEqual([
    {
      id: expect.stringMatching(/^.{36}$/),
      api_id: null,
      type_id: 4,
      thing_id: 512,
      prod_id: 11,
      episodic_id: null,
      deleted_by: USER,
    },
  ])
})

test('their search rows go too', async () => {
  await destroy('Changes', ['change'], true)
  expect(await readAll('changes_search')).toEqual([])
})

test('what belongs to a show is logged with the show', async () => {
  await destroy('Pictures', ['photo'], false)
  expect(await readAll('deleted')).toMatchObject([{ type_id: 40, thing_id: 9, prod_id: null, episodic_id: 1 }])
})

test('an unknown kind deletes nothing', async () => {
  await expect(destroy('changes', ['change'], true)).rejects.toThrow('changes')
  expect(await readAll('changes')).toHaveLength(1)
})
