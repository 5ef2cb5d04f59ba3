import dayjs from 'dayjs'
import { beforeAll, describe, expect, test, vi } from 'vitest'
import { Scene, ScriptLocation } from '../../entities/scenesAndCharacters'
import { Episodic, Production } from '../../entities/shows'
import { getManager, startTransaction } from '../../database'
import { SearchRepository } from '../search'
import { getSceneById, getScenesByProductionIds, UpdateScene } from './'

const USER = 12
const LOCAL_LOCATION = '6c0b6a3e-9f0f-4f6b-8c53-0a8b1d1f3a11'
const series = new Episodic({ api_id: 1, is_feature: 0, shoot_method: 0 })
const featureInEpisodes = new Episodic({ api_id: 2, is_feature: 1, shoot_method: 1 })

beforeAll(() =>
  startTransaction(async (manager) => {
    const rows = [
      series,
      featureInEpisodes,
      new Production({ api_id: 10, episodic_id: 1, episode_num: '101' }),
      new Production({ api_id: 20, episodic_id: 2, episode_num: 'film' }),
      new ScriptLocation({ api_id: 7, episodic_id: 1, name: 'Kitchen', int_ext: 1 }),
      new ScriptLocation({ id: LOCAL_LOCATION, episodic_id: 1, name: 'Barn', int_ext: 4 }),
      new Scene({
        api_id: 100,
        prod_id: 10,
        name: '12a',
        shoot_day: dayjs.utc('2026-03-05T12:00Z'),
        scene_location_id: 7,
        int_ext: 2,
        episode_number: 'own',
      }),
      new Scene({ api_id: 101, prod_id: 10, name: '13', scene_location_id: LOCAL_LOCATION, omit: 1 }),
      new Scene({ api_id: 200, prod_id: 20, name: '1', episode_number: '3' }),
    ]
    for (const row of rows) await manager.save(row)
    await manager.getCustomRepository(SearchRepository).afterInsert('scenes', [], [100, 101, 200])
  }),
)

describe('reading', () => {
  test('gives the scenes of the productions, omitted ones too, as lists show them', async () => {
    const scenes = await getScenesByProductionIds([10], series)
    expect(scenes.sort((a, b) => a.api_id - b.api_id)).toMatchObject([
      { api_id: 100, scene_number: '101.12A', episode_number: '101', intExt: 'INT', int_ext: 2, location: 'Kitchen' },
      { api_id: 101, scene_number: '101.13', episode_number: '101', intExt: 'EXT/INT', location: 'Barn', omit: 1 },
    ])
    expect(scenes.map(({ shoot_day }) => shoot_day?.format('D MMMM HH:mm'))).toEqual(['5 March 12:00', undefined])
    expect(await getScenesByProductionIds([20], featureInEpisodes)).toMatchObject([
      { api_id: 200, scene_number: '3.1', episode_number: '3', intExt: '', location: null },
    ])
    expect(await getScenesByProductionIds([], undefined)).toEqual([])
  })

  test('gives one scene with its own episode number', async () => {
    expect(await getSceneById(100)).toMatchObject({ api_id: 100, scene_number: '101.12A', episode_number: 'own' })
    expect(await getSceneById(999)).toBeNull()
  })
})

describe('writing', () => {
  const stored = async (apiId: number) =>
    (await getManager()).db.selectFrom('scenes').selectAll().where('api_id', '=', apiId).executeTakeFirstOrThrow()

  test('changes the columns given, leaves the marks of a change, and keeps the search in step', async () => {
    const before = await stored(100)
    const changes = { name: '14', shoot_day: dayjs.utc('2026-04-01T12:00Z'), date_created: null }
    await UpdateScene({ api_id: 100, ...changes }, USER)
    const after = await stored(100)
    expect(after).toEqual({
      ...before,
      name: '14',
      shoot_day: '2026-04-01T12:00:00.000Z',
      dirty: USER,
      last_updated_user: USER,
      last_updated_time: after.last_updated_time,
    })
    expect(dayjs().diff(after.last_updated_time, 'second')).toBe(0)
    const { db } = await getManager()
    const found = await db.selectFrom('scenes_search').selectAll().where('scene_api_id', '=', 100).execute()
    expect(found).toMatchObject([{ scene_number: '101.14' }])
  })

  test('gives a scene from an old database its local id', async () => {
    await startTransaction((manager) => manager.query('UPDATE scenes SET id = NULL WHERE api_id = 101'))
    await UpdateScene({ api_id: 101, description: 'Rain' }, USER)
    expect((await stored(101)).id).toMatch(/^[\da-f-]{36}$/)
  })

  test('fails as a whole', async () => {
    await expect(UpdateScene({ api_id: 999, name: 'x' }, USER)).rejects.toThrow('was deleted')
    vi.spyOn(SearchRepository.prototype, 'afterUpdate').mockRejectedValueOnce(new Error('no room'))
    await expect(UpdateScene({ api_id: 200, name: 'x' }, USER)).rejects.toThrow('no room')
    expect((await stored(200)).name).toBe('1')
  })
})
