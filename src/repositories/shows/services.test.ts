import { beforeAll, expect, test } from 'vitest'
import { Scene } from '../../entities/scenesAndCharacters'
import { Episodic, Permission, Production, ProdPermission } from '../../entities/shows'
import { CmPermission, HaPermission, PrPermission } from '../../entities/departments/permissions'
import { startTransaction } from '../../database'
import { departments, episodics, productions } from './services'

const IDA = 7
const right = { user_id: IDA, episodic_id: 1 }
const access = { user_id: IDA, perm_id: 5 }

beforeAll(() =>
  startTransaction(async (manager) => {
    const rows = [
      new Episodic({ api_id: 1 }),
      new Episodic({ api_id: 2 }),
      new Permission({ ...right, api_id: 4, last_updated_time: '2030-01-01 10:00:00' }),
      new Permission({ ...right, api_id: 5, last_updated_time: '2030-01-02 10:00:00' }),
      new Permission({ ...right, api_id: 6 }),
      new Permission({ api_id: 8, user_id: 8, episodic_id: 2 }),
      new CmPermission({ api_id: 1, perm_id: 4 }),
      new PrPermission({ api_id: 1, perm_id: 5 }),
      new HaPermission({ api_id: 1, perm_id: 5 }),
      new Production({ api_id: 11, episodic_id: 1 }),
      new Production({ api_id: 12, episodic_id: 2 }),
      new Production({ api_id: 13, episodic_id: 1 }),
      new ProdPermission({ ...access, api_id: 1, prod_id: 11 }),
      new ProdPermission({ ...access, api_id: 2, prod_id: 11 }),
      new ProdPermission({ ...access, api_id: 3, prod_id: 12 }),
      new Scene({ api_id: 21, prod_id: 13 }),
      new Scene({ api_id: 22, prod_id: 13 }),
    ]
    for (const row of rows) await manager.save(row)
  }),
)

test("the newest permission counts, and two rows for one thing don't double it", async () => {
  const ids = (rows: { api_id: number }[]) => rows.map((row) => row.api_id)
  expect(ids(await episodics.listByUserId(IDA))).toEqual([1])
  expect(ids(await productions.listByUserId(IDA))).toEqual([11, 12])
  expect(ids(await productions.listByEpisodicIdAndUserId(1, IDA))).toEqual([11])
  expect(ids(await productions.getProdsBySceneIds([21, 22, 23]))).toEqual([13])
  expect((await departments.listByEpisodicIdAndUserId(1, IDA)).map(({ name }) => name)).toEqual(['Hair', 'Props'])
  expect(await departments.listByEpisodicIdAndUserId(2, IDA)).toEqual([])
})
