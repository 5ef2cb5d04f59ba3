import { beforeEach, expect, test } from 'vitest'
import { fillDatabase, readAll } from '../../../tests/database'
import { insertRow, startTransaction } from '../../database'
import {
  getDepartmentNotesForScene,
  getSetNotesBySetIdAndProdIds,
  NoteRepository,
  saveDepartmentNoteForCharacter,
  saveDepartmentNoteForScene,
  saveSetNoteNote,
} from './'

const [SCENE, ZOE, USER] = [5, 100, 9]
const at = (hour: number) => ({ last_updated_time: `2026-01-01T${hour}:00:00.000Z`, last_updated_user: 1 })

beforeEach(() =>
  fillDatabase([
    ['episodics', { api_id: 1 }],
    ['productions', { api_id: 10, episodic_id: 1 }],
    ['episodic_characters', { id: 'zoe', api_id: ZOE, episodic_id: 1 }],
    ['scenes', { id: 'scene', api_id: SCENE, prod_id: 10 }],
    ['cm_scene_notes', { id: 'later', prod_id: 10, scene_id: SCENE, cm_note: 'Dry', ...at(11) }],
    ['cm_scene_notes', { id: 'sooner', prod_id: 10, scene_id: SCENE, cm_note: 'Wet', ...at(10) }],
    ['ha_episodic_characters', { id: 'a', episodic_id: 1, episodic_character_id: ZOE, h_note: 'Curls', ...at(10) }],
    ['ha_episodic_characters', { api_id: 3, episodic_id: 1, episodic_character_id: ZOE, h_note: 'Bun', ...at(11) }],
  ]),
)

test('the latest note on a scene is shown: what is saved becomes the latest, even when it says the same', async () => {
  expect(await getDepartmentNotesForScene(SCENE, ['SET', 'HA', 'CM'])).toMatchObject({ CM: { cm_note: 'Dry' } })
  await saveDepartmentNoteForScene(SCENE, 'CM', USER, 'Wet')
  expect(await getDepartmentNotesForScene(SCENE, ['CM'])).toMatchObject({ CM: { id: 'sooner', dirty: USER } })
  expect(await readAll('cm_scene_notes')).toMatchObject([{ id: 'later', cm_note: 'Dry', dirty: null }, { dirty: USER }])

  // The other note comes from a device whose clock is ahead.
  await startTransaction((manager) =>
    manager.query(`UPDATE cm_scene_notes SET last_updated_time = '2999-01-01T10:00:00.000Z' WHERE id = 'later'`),
  )
  await saveDepartmentNoteForScene(SCENE, 'CM', USER, 'Muddy')
  expect(await getDepartmentNotesForScene(SCENE, ['CM'])).toMatchObject({ CM: { cm_note: 'Muddy' } })
})

test('what others have added to a note while somebody types over it stays', async () => {
  await saveDepartmentNoteForScene(SCENE, 'CM', USER, 'Dry\nHat', 'Dry ')
  expect(await getDepartmentNotesForScene(SCENE, ['CM'])).toMatchObject({ CM: { cm_note: 'Dry\nHat' } })
  // The box still shows what was typed there.
  await saveDepartmentNoteForScene(SCENE, 'CM', 1, 'Dry\n\nHat\nScarf', 'Dry\nHat')
  await saveDepartmentNoteForScene(SCENE, 'CM', USER, 'Green hat', 'Dry\nHat')
  expect(await getDepartmentNotesForScene(SCENE, ['CM'])).toMatchObject({ CM: { cm_note: 'Green hat\nScarf' } })
})

test('who has read one of two first notes leaves the other for its author to join', async () => {
  const [hat, boots] = [{ created_by: 1 }, { created_by: 2, last_updated_user: 2 }]
  await fillDatabase([
    ['episodics', { api_id: 1 }],
    ['productions', { api_id: 10, episodic_id: 1 }],
    ['episodic_characters', { id: 'zoe', api_id: ZOE, episodic_id: 1 }],
    ['scenes', { id: 'scene', api_id: SCENE, prod_id: 10 }],
    ['pr_scene_notes', { api_id: 1, prod_id: 10, scene_id: SCENE, pr_note: 'Hat', ...at(10), ...hat }],
    ['pr_scene_notes', { api_id: 2, prod_id: 10, scene_id: SCENE, pr_note: 'Boots', ...at(11), ...boots }],
    [
      'pr_episodic_characters',
      { api_id: 1, episodic_id: 1, episodic_character_id: ZOE, pr_note: 'Hat', ...at(10), ...hat },
    ],
    [
      'pr_episodic_characters',
      { api_id: 2, episodic_id: 1, episodic_character_id: ZOE, pr_note: 'Boots', ...at(11), ...boots },
    ],
  ])
  const department = 'PR'
  for (const [note, former] of [
    ['Boots, red', 'Boots'],
    ['Boots, red\nScarf', 'Boots, red'],
  ] as const) {
    await saveDepartmentNoteForScene(SCENE, department, USER, note, former)
    await saveDepartmentNoteForCharacter({
      episodicCharacterId: ZOE,
      episodicId: 1,
      department,
      note,
      former,
      userId: USER,
    })
  }
  for (const table of ['pr_scene_notes', 'pr_episodic_characters']) {
    expect(await readAll(table)).toMatchObject([{ pr_note: 'Hat', dirty: null }, { pr_note: 'Boots, red\nScarf' }])
  }
})

test('what somebody has corrected on another device counts when a colleague joins the note', async () => {
  await saveDepartmentNoteForScene(SCENE, 'PR', USER, 'Red\nWet', '')
  const note = { prod_id: 10, scene_id: SCENE, created_by: 1, last_updated_user: 1 }
  const last_updated_time = '2999-01-01T10:00:00.000Z'
  await startTransaction(async (manager) => {
    await manager.query(`UPDATE pr_scene_notes SET pr_note = 'Blue', api_id = 7, dirty = NULL`)
    await manager.batch([insertRow('pr_scene_notes', { ...note, api_id: 8, pr_note: 'Boots', last_updated_time })])
    await new NoteRepository(manager).joinArrived(
      USER,
      () => [8],
      () => [7],
    )
  })
  expect(await getDepartmentNotesForScene(SCENE, ['PR'])).toMatchObject({ PR: { api_id: 7, pr_note: 'Blue\nBoots' } })
})

test('the first note adds a row; set decoration and scenes that are gone have none', async () => {
  await saveDepartmentNoteForScene(SCENE, 'PR', USER, 'Lamp')
  await saveDepartmentNoteForScene(SCENE, 'SET', USER, 'Wall')
  await saveDepartmentNoteForScene(SCENE + 1, 'PR', USER, 'Lamp')
  expect(await readAll('pr_scene_notes')).toMatchObject([
    { scene_id: SCENE, prod_id: 10, pr_note: 'Lamp', created_by: USER, api_id: null },
  ])
})

test('all notes on a character become the same, and those that are so already stay unwritten', async () => {
  const note = { episodicCharacterId: ZOE, episodicId: 1, note: 'Bun', userId: USER }
  await saveDepartmentNoteForCharacter({ ...note, department: 'HA' })
  expect(await readAll('ha_episodic_characters')).toMatchObject([
    { id: 'a', h_note: 'Bun', dirty: USER },
    { api_id: 3, h_note: 'Bun', dirty: null },
  ])
})

test('a set has one note for each production that uses it, whoever has begun it', async () => {
  const note = { set_id: 7, prod_id: 10, episodic_id: 1 }
  await fillDatabase([
    ['episodics', { api_id: 1 }],
    ...['101', '102', '11'].map((episode_num, index) => {
      return ['productions', { api_id: 10 + index, episodic_id: 1, episode_num }] as const
    }),
    ['sets', { api_id: 7, episodic_id: 1 }],
    ...[12, 10].map((prod_id) => ['set_prods', { api_id: prod_id, episodic_id: 1, set_id: 7, prod_id }] as const),
  ])
  await saveSetNoteNote(USER, note, 'Rain', 1, '')
  await startTransaction((manager) =>
    manager.batch([insertRow('set_notes', { ...note, api_id: 3, note: 'Fog', ...at(10) })]),
  )
  const listArrived = (table: string) => (table === 'set_notes' ? [3] : [])
  await startTransaction((manager) => new NoteRepository(manager).joinArrived(USER, listArrived, () => []))
  const read = () => getSetNotesBySetIdAndProdIds(7, [10, 11, 12])
  const [first, second] = await read()
  expect([first, second]).toMatchObject([
    { episode_num: '11', note: null },
    { episode_num: '101', note: 'Fog\nRain' },
  ])

  // The cards still hold what was read before the first letter.
  for (const text of ['W', 'Wet']) await saveSetNoteNote(USER, first!, text, 1)
  await saveSetNoteNote(USER, second!, 'Fog\nSun', 1, 'Fog\nRain')
  expect(await read()).toMatchObject([{ note: 'Wet' }, { note: 'Fog\nSun' }])
  expect(await readAll('set_notes')).toHaveLength(3)
})
