import { beforeAll, expect, test } from 'vitest'
import { EpisodicCharacter } from '../../entities/scenesAndCharacters'
import { Episodic } from '../../entities/shows'
import { CmBrand, PropCategory } from '../../entities/departments/lists'
import { startTransaction } from '../../database'
import { getEpCharsForEpisodic } from '../characters'
import { listAll, listForEpisodic } from './'

beforeAll(() =>
  startTransaction(async (manager) => {
    const rows = [
      new Episodic({ api_id: 1 }),
      new Episodic({ api_id: 2 }),
      new PropCategory({ api_id: 1, episodic_id: 1, name: 'Weapons' }),
      new PropCategory({ api_id: 2, episodic_id: 2, name: 'Food' }),
      new CmBrand({ api_id: 3, name: 'Acme' }),
      new EpisodicCharacter({ api_id: 8, episodic_id: 1, char_num: '1a', char_num_by_prod: 0 }),
      new EpisodicCharacter({ api_id: 9, episodic_id: 1, char_num: '2', char_num_by_prod: 1 }),
      new EpisodicCharacter({ api_id: 10, episodic_id: 2, char_num: '3' }),
    ]
    for (const row of rows) await manager.save(row)
  }),
)

test('lists hold the rows of the show, or of all', async () => {
  const categories = await listForEpisodic(PropCategory, 1)
  expect(categories).toEqual([expect.any(PropCategory)])
  expect(categories[0]!.name).toBe('Weapons')
  expect(await listAll(CmBrand)).toMatchObject([{ api_id: 3, name: 'Acme' }])
})

test('characters show their number in place of the stored one', async () => {
  expect(await getEpCharsForEpisodic(1)).toMatchObject([
    { api_id: 8, char_num: '1A' },
    { api_id: 9, char_num: 'MULTI' },
  ])
})
