import { TYPES_BY_TABLE } from '../../src/entities/exchangedTypes'
import type { AnyEntity } from '../../src/database'
import type { Store, Value } from '../store'

/** Adds a row to the table of an entity and gives its id. */
export type Add = <E extends AnyEntity>(Entity: E, values: { [Column in keyof E['columns']]?: Value }) => number

export interface Size {
  productions: number
  /** of each production */
  scenes: number
  characters: number
  /** the characters in one production */
  cast: number
  actors: number
  sets: number
  items: number
  props: number
  setPieces: number
  photos: number
}

/** What the parts of a show need to know of it. */
export interface Show {
  readonly add: Add
  readonly episodic_id: number
  readonly prodIds: readonly number[]
  readonly size: Size
  /** yesterday, today, tomorrow and no day */
  readonly days: readonly (string | null)[]
  /** Its scenes carry episode numbers of their own. */
  readonly hasEpisodeNumbers: boolean
}

/** All rows are made by the first user at one moment; `time` is how the rows themselves write it. */
export function createAdd(store: Store, moment: number, time: string): Add {
  const user = store.firstId
  const users = { user_id: user, created_by: user, last_updated_user: user }
  const stamps = { ...users, date_created: time, last_updated_time: time }
  return (Entity, values) => {
    const thing = store.create(TYPES_BY_TABLE.get(Entity.table)!)
    const known = Object.entries({ ...stamps, ...values }).filter(([column]) => column in thing.row)
    store.save(thing, Object.fromEntries(known), moment)
    return thing.row.id
  }
}

/** Lists are used round and round. */
export const pick = <T>(list: readonly T[], index: number): T => list[index % list.length]!

export const times = <T>(count: number, make: (index: number) => T): T[] =>
  Array.from({ length: count }, (_, index) => make(index))
