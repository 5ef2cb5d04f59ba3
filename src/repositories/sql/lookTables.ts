import type { Kysely } from 'kysely'
import type { Tables } from '../../database'

/** What characters wear, and how they are styled: three departments keep this alike, each in tables of its own. */
const LOOK_TABLES = {
  CM: { changes: 'changes', scenes: 'change_scenes', pictures: 'cm_change_pictures', description: 'description' },
  HA: { changes: 'ha_changes', scenes: 'ha_change_scenes', pictures: 'ha_look_pictures', description: 'h_description' },
  MU: { changes: 'mu_changes', scenes: 'mu_change_scenes', pictures: 'mu_look_pictures', description: 'm_description' },
} as const

export type LookDepartment = keyof typeof LOOK_TABLES
/** The column that says how a change or look is worn in a scene. */
export type WearNotes<D extends LookDepartment> = (typeof LOOK_TABLES)[D]['description']

/** The compiler takes them all for those of the costumes: what queries use differs only in the description's name. */
export const lookTablesOf = (department: LookDepartment) => LOOK_TABLES[department] as (typeof LOOK_TABLES)['CM']

/** Changes or looks with all that they are named by: their character, production and show. */
export function selectLooks(db: Kysely<Tables>, department: LookDepartment) {
  return db
    .selectFrom(`${lookTablesOf(department).changes} as ch`)
    .innerJoin('characters as c', 'c.api_id', 'ch.char_id')
    .innerJoin('productions as p', 'p.api_id', 'ch.prod_id')
    .innerJoin('episodics as e', 'e.api_id', 'p.episodic_id')
    .innerJoin('episodic_characters as ec', 'ec.api_id', 'c.episodic_character_id')
}
