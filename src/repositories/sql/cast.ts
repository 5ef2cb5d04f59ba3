import type { Kysely } from 'kysely'
import type { Tables } from '../../database'
import { getEpisodicCharNumSelect, getTraditionalEpisodicCharNumSelect } from './characterNumbers'
import { isReferenceTo } from './references'

/** Who is in which scene. A character of the show has a row in each of its productions, and these are in scenes. */
export function selectCast(db: Kysely<Tables>) {
  return db
    .selectFrom('char_scenes as cs')
    .innerJoin('characters as c', (join) => join.on((eb) => isReferenceTo(eb, 'cs.char_id', 'c')))
}

export function selectScenesOf(db: Kysely<Tables>, epCharId: number) {
  return selectCast(db).select('cs.scene_id').where('c.episodic_character_id', '=', epCharId)
}

/** What lists show of a character, besides the number. */
export const CHARACTER_COLUMNS = [
  'c.api_id',
  'ec.api_id as episodic_character_id',
  'ec.description',
  'ec.is_primary',
  'ec.first_name',
  'ec.last_name',
  'ec.char_count',
] as const

/** Everybody in a scene, once. With the flag, which `isSingleTraditionalEpisodic` gives, by their number there. */
export function selectCharactersIn(db: Kysely<Tables>, sceneId: number, perProduction: boolean) {
  return selectCast(db)
    .innerJoin('episodic_characters as ec', 'ec.api_id', 'c.episodic_character_id')
    .select((eb) => [
      ...CHARACTER_COLUMNS,
      'cs.bg_count',
      getTraditionalEpisodicCharNumSelect(eb, 'ec', 'c', perProduction).as('char_num'),
      getEpisodicCharNumSelect(eb, 'ec').as('episodic_char_num'),
    ])
    .where('cs.scene_id', '=', sceneId)
    .groupBy('ec.api_id')
}
