import { beforeEach, expect, test } from 'vitest'
import { deleteDb, getManager, insertRow, startTransaction } from '../../database'
import type { Episodic } from '../../entities/shows'
import type { SqlRow } from '../../platform/storage/sqliteTypes'
import { changeEpisodicItemService, episodicItemService } from './'

const USER = 5
const SHOW = 1
const [ZOE, ADA, CROWD] = [1, 2, 3]

/** Zoë's change 1 has a coat and, put there offline, a hat. */
const ROWS: Record<string, SqlRow[]> = {
  episodics: [{ api_id: SHOW, is_feature: 0, shoot_method: 0 }],
  productions: [
    { api_id: 11, episodic_id: SHOW, episode_num: '101' },
    { api_id: 12, episodic_id: SHOW, episode_num: '102' },
  ],
  episodic_characters: [
    { api_id: ZOE, episodic_id: SHOW, first_name: 'Zoë', char_num: '10', is_primary: 1 },
    { api_id: ADA, episodic_id: SHOW, first_name: 'Ada', char_num: '2', is_primary: 1 },
    { api_id: CROWD, episodic_id: SHOW, first_name: 'Crowd', char_num: 'B', is_primary: 0 },
  ],
  characters: [
    { id: 'c1', api_id: 101, prod_id: 11, episodic_character_id: ZOE },
    { id: 'c2', api_id: 102, prod_id: 11, episodic_character_id: ADA },
    { id: 'c3', api_id: 103, prod_id: 12, episodic_character_id: ZOE },
  ],
  changes: [
    { id: 'zoe102', api_id: 203, prod_id: 12, char_id: 103, change_num: '1' },
    { id: 'zoe2', api_id: 202, prod_id: 11, char_id: 101, change_num: '2' },
    { id: 'zoe1', api_id: 201, prod_id: 11, char_id: 101, change_num: '1' },
    { id: 'ada', api_id: 204, prod_id: 11, char_id: 102, change_num: '10' },
  ],
  episodic_items: [
    { id: 'coat', api_id: 301, episodic_id: SHOW, name: 'coat' },
    { id: 'hat', api_id: 302, episodic_id: SHOW, name: 'Hat', episodic_character_id: ZOE },
    { id: 'apron', api_id: 303, episodic_id: SHOW, name: 'Apron' },
    { id: 'boots', api_id: 304, episodic_id: SHOW, name: 'Boots', episodic_character_id: CROWD },
    { id: 'scarf', api_id: 305, episodic_id: SHOW, name: 'scarf', episodic_character_id: ADA },
    { id: 'gloves', api_id: null, episodic_id: SHOW, name: 'Gloves', episodic_character_id: ZOE },
  ],
  change_episodic_items: [
    { id: 'l1', api_id: 401, prod_id: 11, change_id: '201', episodic_item_id: '301', custom_sort_index: 300 },
    { id: 'l2', prod_id: 11, change_id: 'zoe1', episodic_item_id: 'hat', custom_sort_index: 100 },
  ],
  pictures: [{ id: 'photo', api_id: 9, episodic_id: SHOW }],
}

beforeEach(async () => {
  await deleteDb()
  await startTransaction((manager) =>
    manager.batch(Object.entries(ROWS).flatMap(([table, rows]) => rows.map((row) => insertRow(table, row)))),
  )
})

const readAll = async (table: string) => (await getManager()).query(`SELECT * FROM ${table}`)
const ids = (rows: { id: string | null }[]) => rows.map(({ id }) => id)
/** As it was read before the server knew it. */
const CHANGE = { id: 'zoe1', api_id: null }

test('items come into a change after those that it has, and none twice', async () => {
  const { getEpisodicItemsByChangeId, getEpItemsNotInChange } = episodicItemService
  expect(ids(await getEpisodicItemsByChangeId('zoe1'))).toEqual(['hat', 'coat'])
  expect(ids(await getEpItemsNotInChange(SHOW, 'zoe1', ZOE))).toEqual(['gloves', 'scarf', 'boots', 'apron'])

  const created = await changeEpisodicItemService.createAll(USER, CHANGE, ['303', 'hat', 'gloves', 'gone', '303'])
  expect(created).toMatchObject([
    { change_id: '201', prod_id: 11, episodic_item_id: '303', custom_sort_index: 400 },
    { change_id: '201', prod_id: 11, episodic_item_id: 'gloves', custom_sort_index: 500 },
  ])
  expect(ids(await getEpisodicItemsByChangeId('zoe1'))).toEqual(['hat', 'coat', 'apron', 'gloves'])
  await expect(changeEpisodicItemService.createAll(USER, { id: 'gone', api_id: null }, ['coat'])).rejects.toThrow()
})

test('an item is taken out of a change, and stays in the inventory', async () => {
  const { destroyChangeEpisodicItem, getChangeEpisodicItemByChangeIdEpItemId } = changeEpisodicItemService
  const link = await getChangeEpisodicItemByChangeIdEpItemId('zoe1', 'coat')
  await destroyChangeEpisodicItem(link!.id, USER)
  expect(ids(await episodicItemService.getEpisodicItemsByChangeId('zoe1'))).toEqual(['hat'])
  expect(await readAll('deleted')).toMatchObject([{ type_id: 161, thing_id: 401, prod_id: 11, episodic_id: null }])
  expect(await episodicItemService.getEpisodicItemById('coat')).toMatchObject({ name: 'coat' })
})

test('the changes that an item is worn in follow their characters, episodes and numbers', async () => {
  for (const id of ['zoe102', 'zoe2', 'ada']) {
    await changeEpisodicItemService.createAll(USER, { id, api_id: null }, ['coat'])
  }
  const series = { is_feature: 0, shoot_method: 0 } as Episodic
  const changes = await changeEpisodicItemService.getChangeEpisodicItemByEpItemId('coat', series)
  expect(ids(changes)).toEqual(['ada', 'zoe1', 'zoe2', 'zoe102'])
})

test('the item form saves the item, its photos and its place in the change', async () => {
  const photos = [{ id: 'photo' }]
  const save = (fields: object) => episodicItemService.saveChangeEpisodicItemForm(SHOW, USER, fields, CHANGE, photos)
  const made = await save({ name: 'Belt' })
  expect(made).toMatchObject({
    newEpItem: { name: 'Belt', episodic_id: SHOW },
    newCmEpItemPictures: [{ picture_id: '9', episodic_item_id: made.newEpItem!.id, episodic_id: SHOW }],
    newCmEpItem: { custom_sort_index: 400 },
  })
  expect(await save({ ...made.newEpItem, name: 'Sash' })).toMatchObject({ newEpItem: { name: 'Sash' } })
  expect(await save({ id: 'gone', name: 'Sash' })).toMatchObject({ newEpItem: null, newCmEpItemPictures: [] })
  const tables = ['episodic_items', 'cm_episodic_item_pictures', 'change_episodic_items']
  expect((await Promise.all(tables.map(readAll))).map((rows) => rows.length)).toEqual([7, 1, 3])
})
