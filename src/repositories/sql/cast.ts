import type { Kysely } from 'kysely'
import type { Tables } from '../../database'
import { isReferredToBy, refersTo } from './references'

// A character of the show has a row in each of its productions, and these rows are in scenes. Each query begins where
// it has the fewest rows.

/** Where a character is. */
export function selectAppearances(db: Kysely<Tables>, epCharId: number) {
  return db
    .selectFrom('characters as c')
    .innerJoin('char_scenes as cs', (join) => join.on((eb) => refersTo(eb, 'cs.char_id', 'c')))
    .where('c.episodic_character_id', '=', epCharId)
}

/** Who is in a scene. */
export function selectCast(db: Kysely<Tables>, sceneId: number) {
  return db
    .selectFrom('char_scenes as cs')
    .innerJoin('characters as c', (join) => join.on((eb) => isReferredToBy(eb, 'c', 'cs.char_id')))
    .where('cs.scene_id', '=', sceneId)
}
