import type { EntityManager } from '../../database'
import type { SyncedType } from '../../entities/exchangedTypes'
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

const MADE_BY = ['created_by', 'date_created']

/** A row of a server that lacks them can't be stored, and takes no other along. */
const SCOPE = ['prod_id', 'episodic_id']

/** A row of this device that is the same as one that is new from the server. */
interface Twin {
  mine: SqlRow
  /** What the server has had of it. */
  known: SqlRow | null
}

/** New rows of this device that the server may send as somebody else's. */
export class Twins {
  private constructor(
    private readonly place: readonly string[],
    /** Begun here, and never sent. */
    private readonly begun: SqlRow[],
    /** Sent without an answer: the server has them after all. */
    private readonly sent: readonly Twin[],
  ) {}

  static async read(manager: EntityManager, { id, tableName: table }: SyncedType): Promise<Twins> {
    const place = [...(PLACES.get(table) ?? []), ...SCOPE.filter((name) => name in columnsOf(table))]
    const unsent = `SELECT * FROM ${table} WHERE dirty IS NOT NULL AND api_id IS NULL AND id`
    const begun = PLACES.has(table) ? await manager.query(`${unsent} NOT IN (SELECT id FROM sent_rows)`) : []
    for (const row of begun) for (const column of place) row[column] = await findServerId(manager, table, column, row)
    const sent: Twin[] = []
    // The files of photos go by which row they belong to.
    const rows = table === 'pictures' ? [] : await manager.query('SELECT * FROM sent_rows WHERE type_id = ?', [id])
    for (const row of rows) {
      const [mine] = await manager.query(`${unsent} = ?`, [row.id!])
      if (mine) sent.push({ mine, known: JSON.parse(String(row.fields)) })
    }
    return new Twins(place, begun, sent)
  }

  take(theirs: SqlRow): Twin | undefined {
    const isMadeAtOnce = ({ known }: Twin) => MADE_BY.every((name) => known![name] && known![name] === theirs[name])
    const sent = this.sent.filter(isMadeAtOnce)
    // Rows that were made together can't be told apart.
    if (sent.length === 1) return sent[0]
    const found = this.begun.findIndex((own) => this.place.every((name) => String(own[name]) === String(theirs[name])))
    if (found < 0) return undefined
    const [own] = this.begun.splice(found, 1)
    return { mine: { ...own, ...Object.fromEntries(this.place.map((name) => [name, theirs[name]!])) }, known: null }
  }
}

/** What is new here was referred to by its local id. */
async function findServerId(manager: EntityManager, table: string, column: string, row: SqlRow): Promise<SqlValue> {
  const id = row[column]!
  const target = typeof id === 'string' && targetOf(table, column)
  const [thing] = target ? await manager.query(`SELECT api_id FROM ${target} WHERE id = ?`, [id]) : []
  return thing?.api_id ?? id
}
