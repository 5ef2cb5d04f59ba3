import { beforeAll, expect, test } from 'vitest'
import { getSyncId } from '../../entities/entity'
import { ScriptLocation } from '../../entities/scenesAndCharacters'
import { startTransaction } from '../../database'
import { scriptLocationService } from './'

const USER = 12
const [SHOW, OTHER] = [1, 2]
const { create, getAllScriptLocations, updateScriptLocation } = scriptLocationService

beforeAll(() =>
  startTransaction(async (manager) => {
    await manager.save(new ScriptLocation({ api_id: 7, episodic_id: SHOW, name: 'BARN', int_ext: 1 }))
    await manager.save(new ScriptLocation({ api_id: 8, episodic_id: OTHER, name: 'BARN', int_ext: 2 }))
  }),
)

test('the location with a name and code is looked for in its show, and added when missing', async () => {
  const found = await updateScriptLocation(1, USER, 'BARN', SHOW)
  expect(getSyncId(found)).toBe('7')
  expect(found.dirty).toBeNull()

  const [one, two] = await Promise.all([
    updateScriptLocation(2, USER, 'BARN', SHOW),
    updateScriptLocation(2, USER, 'BARN', SHOW),
  ])
  expect(one).toMatchObject({ episodic_id: SHOW, int_ext: 2, dirty: USER, created_by: USER })
  expect(two.id).toBe(one.id)

  const created = await create(USER, { name: 'BARN' }, SHOW)
  expect((await updateScriptLocation(null, USER, 'BARN', SHOW)).id).toBe(created.id)
  expect((await getAllScriptLocations(SHOW)).map(({ int_ext }) => int_ext)).toEqual([1, 2, null])
})
