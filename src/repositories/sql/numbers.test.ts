import { beforeAll, expect, test } from 'vitest'
import { deleteDb, getManager, insertRow, startTransaction } from '../../database'
import {
  getCharNumSelect,
  getCharNumSelectByEpChar,
  getEpisodicCharNumSelect,
  getTraditionalEpisodicCharNumSelect,
} from './characterNumbers'
import { getIntExtSelect, getProdNumSelect, getSceneEpisodeNumberSelect, getSceneNumberSelect } from './sceneNumbers'

beforeAll(deleteDb)

test('scenes and productions are numbered by the kind of the show', async () => {
  const shows = [
    { is_feature: 0, shoot_method: 0, episode_num: '101' },
    { is_feature: 0, shoot_method: 0, episode_num: null },
    { is_feature: null, shoot_method: null, episode_num: '101' },
    { is_feature: 1, shoot_method: null, episode_num: '101' },
    { is_feature: 1, shoot_method: 1, episode_num: '101' },
  ]
  await startTransaction((manager) =>
    manager.batch(
      shows.flatMap(({ episode_num, ...kind }, id) => [
        insertRow('episodics', { api_id: id, ...kind }),
        insertRow('productions', { api_id: id, episodic_id: id, episode_num }),
        insertRow('scenes', { api_id: id, prod_id: id, name: '12a', episode_number: '3' }),
      ]),
    ),
  )
  const rows = await (
    await getManager()
  ).db
    .selectFrom('episodics as e')
    .innerJoin('productions as p', 'p.episodic_id', 'e.api_id')
    .innerJoin('scenes as s', 's.prod_id', 'p.api_id')
    .select((eb) => [
      getSceneNumberSelect(eb, 'e', 'p', 's').as('scene'),
      getSceneEpisodeNumberSelect(eb, 'e', 'p', 's').as('episode'),
      getProdNumSelect(eb, 'e', 'p').as('production'),
    ])
    .orderBy('e.api_id')
    .execute()
  expect(rows).toEqual([
    { scene: '101.12A', episode: '101', production: '101' },
    { scene: null, episode: null, production: null },
    { scene: '101.12A', episode: '101', production: null },
    { scene: '12A', episode: '101', production: null },
    { scene: '3.12A', episode: '3', production: null },
  ])
})

test('places are inside, outside, both or neither', async () => {
  const codes = [null, 0, 1, 2, 3, 4, 5]
  await startTransaction((manager) =>
    manager.batch(codes.map((int_ext, id) => insertRow('sets', { api_id: id, episodic_id: 1, int_ext }))),
  )
  const rows = await (
    await getManager()
  ).db
    .selectFrom('sets as s')
    .select((eb) => getIntExtSelect(eb, 's').as('text'))
    .orderBy('s.api_id')
    .execute()
  expect(rows.map((row) => row.text)).toEqual(['', '', 'INT', 'EXT', 'INT/EXT', 'EXT/INT', ''])
})

test('characters have one number, or one in each production', async () => {
  const characters = [
    { char_num_by_prod: null, ofShow: '7a', ofProduction: '12b' },
    { char_num_by_prod: 1, ofShow: '7a', ofProduction: '12b' },
    { char_num_by_prod: 1, ofShow: '7a', ofProduction: '' },
  ]
  await startTransaction((manager) =>
    manager.batch(
      characters.flatMap(({ char_num_by_prod, ofShow, ofProduction }, id) => [
        insertRow('episodic_characters', { api_id: id, episodic_id: 1, char_num_by_prod, char_num: ofShow }),
        insertRow('characters', { api_id: id, prod_id: 1, episodic_character_id: id, char_num: ofProduction }),
      ]),
    ),
  )
  const rows = await (
    await getManager()
  ).db
    .selectFrom('episodic_characters as ec')
    .innerJoin('characters as c', 'c.episodic_character_id', 'ec.api_id')
    .select((eb) => [
      getCharNumSelect(eb, 'ec', 'c').as('stored'),
      getCharNumSelectByEpChar(eb, 'ec').as('typed'),
      getEpisodicCharNumSelect(eb, 'ec').as('shown'),
      getTraditionalEpisodicCharNumSelect(eb, 'ec', 'c', true).as('shownInProduction'),
    ])
    .orderBy('ec.api_id')
    .execute()
  expect(rows).toEqual([
    { stored: '7a', typed: '7a', shown: '7A', shownInProduction: '7A' },
    { stored: '12b', typed: 'MULTI', shown: 'MULTI', shownInProduction: '12B' },
    { stored: '', typed: 'MULTI', shown: 'MULTI', shownInProduction: 'MULTI' },
  ])
})
