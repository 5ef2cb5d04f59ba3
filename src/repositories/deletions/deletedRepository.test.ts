import { beforeEach, expect, test } from 'vitest'
import { fillDatabase, readAll } from '../../../tests/database'
import { insertRow, startTransaction } from '../../database'
import { Change, ChangeScene } from '../../entities/departments/looks'
import { Picture } from '../../entities/pictures'
import { DeletedRepository } from './'

const USER = 5

beforeEach(() =>
  fillDatabase([
    ['change_scenes', { id: 'synced', api_id: 512, prod_id: 11, change_id: '1', scene_id: 1 }],
    ['change_scenes', { id: 'new', prod_id: 11, change_id: '1', scene_id: 1 }],
    ['change_scenes', { id: 'other', api_id: 513, prod_id: 11, change_id: '1', scene_id: 1 }],
    ['changes', { id: 'change', api_id: 3, prod_id: 11, char_id: 1 }],
    ['changes_search', { id: 'change' }],
    ['pictures', { id: 'photo', api_id: 9, episodic_id: 1 }],
  ]),
)

type Destroy = DeletedRepository['destroyAll']

const destroy = (...values: Parameters<Destroy>) =>
  startTransaction((manager) => new DeletedRepository(manager).destroyAll(...values))

test('rows are deleted, and logged when the server knows them by now', async () => {
  const known = [{ id: 'synced', api_id: null }, { id: 'new' }, { id: 'unknown' }]
  expect(await destroy(ChangeScene, known, USER)).toHaveLength(2)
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

test('search rows are deleted with their rows', async () => {
  await destroy(Change, [{ id: 'change' }], USER)
  expect(await readAll('changes_search')).toEqual([])
})

test('the log has the show of a deleted row, and for a row of a production the show that the caller gives', async () => {
  await destroy(Picture, [{ id: 'photo' }], USER)
  await destroy(ChangeScene, [{ id: 'other' }], USER, 1)
  expect(await readAll('deleted')).toMatchObject([
    { type_id: 40, thing_id: 9, prod_id: null, episodic_id: 1 },
    { type_id: 4, thing_id: 513, prod_id: 11, episodic_id: 1 },
  ])
})

test('rows of old databases, which have no local id, go by their server id', async () => {
  await startTransaction((manager) =>
    manager.batch([insertRow('pictures', { api_id: 10, episodic_id: 1 }), insertRow('pictures', { api_id: 11 })]),
  )
  await destroy(Picture, [{ id: null, api_id: 10 }], USER)
  expect(await readAll('pictures')).toMatchObject([{ id: 'photo' }, { api_id: 11 }])
  expect(await readAll('deleted')).toMatchObject([{ thing_id: 10, episodic_id: 1 }])
})
