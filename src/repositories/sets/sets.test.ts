import { beforeAll, expect, test } from 'vitest'
import { fillDatabase } from '../../../tests/database'
import { getManager } from '../../database'
import * as sets from './'

beforeAll(() =>
  fillDatabase([
    ['sets', { api_id: 1, episodic_id: 1, number: '10', name: 'Kitchen', int_ext: 1 }],
    ['sets', { api_id: 2, episodic_id: 1, number: '2', name: 'Pier', int_ext: 2 }],
    ['set_prods', { api_id: 1, episodic_id: 1, set_id: 1, prod_id: 10 }],
    ['set_prods', { api_id: 2, episodic_id: 1, set_id: 1, prod_id: 11 }],
    ['set_prods', { api_id: 3, episodic_id: 1, set_id: 2, prod_id: 11 }],
    ['set_scenes', { api_id: 1, episodic_id: 1, set_id: 1, scene_id: 5 }],
    ['set_pieces', { id: 'lamp', api_id: 3, episodic_id: 1 }],
    ['set_piece_sets', { id: 'a', api_id: 4, episodic_id: 1, set_id: 2, set_piece_id: 'lamp' }],
  ]),
)

test('sets go by number, each once', async () => {
  expect(await sets.getSetIdsByProdIds([10, 11])).toEqual([2, 1])
  expect(await sets.getSetsByEpisodicId(1)).toMatchObject([{ name: 'Pier' }, { name: 'Kitchen' }])
  expect(await sets.getSetsForScene(5)).toEqual([
    { api_id: 1, number: '10', name: 'Kitchen', description: null, int_ext: 1 },
  ])
})

test('the set of a piece is found by whichever id the piece had there', async () => {
  const repository = new sets.SetRepository(await getManager())
  expect(await repository.getSetBySetPieceId('3')).toMatchObject({ name: 'Pier' })
  expect(await repository.getSetsBySetPieceSetId(4)).toMatchObject({ api_id: 2, set_piece_id: 'lamp' })
})
