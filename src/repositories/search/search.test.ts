import { beforeEach, describe, expect, test } from 'vitest'
import { deleteDb, getManager, insertRow, startTransaction } from '../../localDatabase'
import type { SqlRow } from '../../platform/sqliteTypes'
import * as search from '.'

const SHOW = 1
const FEATURE = 2
/** Productions of the show, and that of the feature. */
const PRODUCTIONS = [11, 12]

const rows: Record<string, SqlRow[]> = {
  episodics: [
    { api_id: SHOW, is_feature: 0, shoot_method: 0 },
    { api_id: FEATURE, is_feature: 1, shoot_method: 0 },
  ],
  productions: [
    { api_id: 11, episodic_id: SHOW, episode_num: '101' },
    { api_id: 12, episodic_id: SHOW, episode_num: '102' },
    { api_id: 21, episodic_id: FEATURE, episode_num: '9' },
  ],
  script_locations: [
    { id: 'pier', api_id: 1, episodic_id: SHOW, name: 'Pier (north)', int_ext: 2 },
    { id: 'cafe', api_id: null, episodic_id: SHOW, name: 'Café', int_ext: 1 },
  ],
  scenes: [
    { id: 's1', api_id: 1, prod_id: 11, name: '12a', scene_location_id: 1, script_day: '3', omit: 0 },
    { id: 's2', api_id: 2, prod_id: 12, name: '2', scene_location_id: 'cafe', omit: 0 },
    { id: 's3', api_id: 3, prod_id: 21, name: '7', omit: 0 },
  ],
  episodic_actors: [
    { id: 'a1', api_id: 1, episodic_id: SHOW, first_name: 'Mara', last_name: 'Lind' },
    { id: 'a2', api_id: 2, episodic_id: SHOW, first_name: 'Idle', last_name: 'Adams' },
  ],
  episodic_characters: [
    { id: 'e1', api_id: 1, episodic_id: SHOW, episodic_actor_id: 1, first_name: 'Jean-Luc', last_name: "O'Brien", char_num: '1b', is_primary: 1 },
    { id: 'e2', api_id: 2, episodic_id: SHOW, first_name: 'Guard', char_num_by_prod: 1, is_primary: 1 },
  ],
  characters: [
    { id: 'c1', api_id: 1, prod_id: 11, episodic_character_id: 1 },
    { id: 'c2', api_id: 2, prod_id: 12, episodic_character_id: 1 },
    { id: 'c3', api_id: 3, prod_id: 11, episodic_character_id: 2, char_num: '7c' },
  ],
  changes: [{ id: 'ch1', api_id: 1, prod_id: 11, char_id: 1, change_num: '3', description: 'Rain coat' }],
  ha_changes: [{ id: 'ha1', api_id: 1, prod_id: 11, char_id: 3, change_num: 'Wet', h_description: 'Braids' }],
  mu_changes: [{ id: 'mu1', api_id: 1, prod_id: 12, char_id: 2, change_num: '1', m_description: 'Scar' }],
  set_piece_types: [{ api_id: 1, episodic_id: SHOW, name: 'Furniture' }],
  set_storage_locations: [{ api_id: 1, episodic_id: SHOW, name: 'Hangar' }],
  episodic_items: [{ id: 'i1', api_id: 1, episodic_id: SHOW, episodic_character_id: 1, name: 'Red coat', sku: '4006381' }],
  episodic_props: [{ id: 'p1', api_id: 1, episodic_id: SHOW, name: 'Coat hanger' }],
  set_pieces: [{ id: 'sp1', api_id: 1, episodic_id: SHOW, name: 'Coat stand', category_id: 1, storage_location_id: 1 }],
  sets: [{ api_id: 1, episodic_id: SHOW, number: '10', name: 'Lobby', int_ext: 1 }],
}

test('try', async () => {
  await deleteDb()
  await startTransaction(async (manager) => {
    await manager.batch(Object.entries(rows).flatMap(([table, list]) => list.map((row) => insertRow(table, row))))
    const s = manager.getCustomRepository(search.SearchRepository)
    for (const [table, list] of Object.entries(rows)) await s.afterInsert(table, [], list.flatMap((row) => (row.api_id as number) ?? []))
  })
  const m = await getManager()
  for (const t of ['changes', 'ha_changes', 'mu_changes', 'inventory', 'characters', 'actors', 'scenes', 'sets']) console.log(await m.query(`select * from ${t}_search`))
  const P = PRODUCTIONS
  console.log(await search.searchScenes('%', P), await search.searchScenes('caf', P), await search.searchCharacters('jean-luc', P), await search.searchActors('guard', SHOW),await search.searchActors('lind', SHOW),
  await search.searchInventory('coat (', SHOW, ['CM','PR','SET']), await search.searchChanges('coat', P), await search.searchHaChanges('7c', P), await search.searchMuChanges('scar', P), await search.searchSets('lob', SHOW))
})
