import type { EntityManager } from '../../database'
import { targetOf } from '../../entities/references'
import { lookTablesOf } from '../../repositories/sql/lookTables'
import type { SqlRow, SqlValue } from '../../platform/storage/sqliteTypes'
import { NOTE_TABLES } from '../../repositories/notes'
import { columnsOf } from './serverColumns'

/** A thing has one of these at a place: rows that say the same in these columns. */
const PLACES = new Map<string, readonly string[]>([
  ...NOTE_TABLES.map(({ Entity, place }) => [Entity.table, place] as const),
  ['prop_scenes', ['scene_id', 'episodic_prop_id']],
  ...(['CM', 'HA', 'MU'] as const).map(
    (department) => [lookTablesOf(department).scenes, ['scene_id', 'change_id']] as const,
  ),
])

/** A row of a server that lacks them can't be stored, and takes no other along. */
const SCOPE = ['prod_id', 'episodic_id']

/** Rows that were begun here, by what they are on, and that the server has never got. */
export class Twins {
  private constructor(
    private readonly place: readonly string[],
    private readonly rows: SqlRow[],
  ) {}

  static async read(manager: EntityManager, table: string): Promise<Twins | undefined> {
    if (!PLACES.has(table)) return undefined
    const place = [...PLACES.get(table)!, ...SCOPE.filter((name) => name in columnsOf(table))]
    // One that went up without an answer may be at the server.
    const rows = await manager.query(
      `SELECT * FROM ${table} WHERE dirty IS NOT NULL AND api_id IS NULL AND id NOT IN (SELECT id FROM sent_rows)`,
    )
    for (const row of rows) for (const column of place) row[column] = await findServerId(manager, table, column, row)
    return new Twins(place, rows)
  }

  /** Gives the one that a colleague has begun too, and that becomes one with theirs. */
  take(theirs: SqlRow): SqlRow | undefined {
    const found = this.rows.findIndex((own) => this.place.every((name) => String(own[name]) === String(theirs[name])))
    if (found < 0) return undefined
    const [own] = this.rows.splice(found, 1)
    return { ...own, ...Object.fromEntries(this.place.map((name) => [name, theirs[name]!])) }
  }
}

/** What is new here was referred to by its local id. */
async function findServerId(manager: EntityManager, table: string, column: string, row: SqlRow): Promise<SqlValue> {
  const id = row[column]!
  const target = typeof id === 'string' && targetOf(table, column)
  const [thing] = target ? await manager.query(`SELECT api_id FROM ${target} WHERE id = ?`, [id]) : []
  return thing?.api_id ?? id
}
