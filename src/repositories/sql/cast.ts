import type { Kysely } from 'kysely'
import type { Tables } from '../../database'
import { getEpisodicCharNumSelect, getTraditionalEpisodicCharNumSelect } from './characterNumbers'
import { hasId, isReferenceTo, type RowId, syncIdOf } from './references'

/** Who is in which scene. A character of the show has a row in each of its productions, and these are in scenes. */
export function selectCast(db: Kysely<Tables>) {
  return db
    .selectFrom('char_scenes as cs')
    .innerJoin('characters as c', (join) => join.on((eb) => isReferenceTo(eb, 'cs.char_id', 'c')))
}

/**
 * The character of the show who has this row in a production. There may be another row there: two devices that bring
 * somebody into an episode without a network make one each, and scenes, looks and props refer to either.
 */
export function ownerOf(db: Kysely<Tables>, charId: RowId) {
  return db
    .selectFrom('characters as known')
    .select('known.episodic_character_id')
    .where((eb) => hasId(eb, 'known', charId))
}

export function selectScenesOf(db: Kysely<Tables>, epCharId: number) {
  return selectCast(db).select('cs.scene_id').where('c.episodic_character_id', '=', epCharId)
}

/** What lists show of a character, besides the number. */
export const CHARACTER_COLUMNS = [
  'ec.api_id as episodic_character_id',
  'ec.description',
  'ec.is_primary',
  'ec.first_name',
  'ec.last_name',
  'ec.char_count',
] as const

/**
 * Everybody in a scene, once: of two rows in the production the older one. With the flag, which
 * `isSingleTraditionalEpisodic` gives, by their number there.
 */
export function selectCharactersIn(db: Kysely<Tables>, sceneId: number, perProduction: boolean) {
  return selectCast(db)
    .innerJoin('episodic_characters as ec', 'ec.api_id', 'c.episodic_character_id')
    .select((eb) => [
      ...CHARACTER_COLUMNS,
      // SQLite takes the other columns from the row that has the minimum.
      eb.fn.min('c.api_id').as('api_id'),
      syncIdOf(eb, 'c').as('char_id'),
      'cs.bg_count',
      getTraditionalEpisodicCharNumSelect(eb, 'ec', 'c', perProduction).as('char_num'),
      getEpisodicCharNumSelect(eb, 'ec').as('episodic_char_num'),
    ])
    .where('cs.scene_id', '=', sceneId)
    .groupBy('ec.api_id')
}
