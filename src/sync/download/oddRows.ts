import { captureMessage } from '../../platform/reporting/errorReporting'
import type { SyncedType } from '../../entities/exchangedTypes'
import type { EntityManager } from '../../database'
import { isSqlValue, type SqlRow, type Statement } from '../../platform/storage/sqliteTypes'

/**
 * Where a column needs a value, null becomes its default. A status without a colour gets the colour 0: there is none, so
 * that in the end the first one takes its place.
 */
export async function replaceNulls(manager: EntityManager, type: SyncedType, rows: readonly SqlRow[]) {
  const defaults = await manager.query(
    `SELECT name, iif(name = 'status_color_id', 0, dflt_value) AS value
     FROM pragma_table_info(?) WHERE "notnull" AND value IS NOT NULL`,
    [type.tableName],
  )
  const changed = new Set<SqlRow>()
  for (const { name, value } of defaults) {
    for (const row of rows) {
      if (row[name as string] !== null) continue
      row[name as string] = Number(value)
      changed.add(row)
    }
  }
  if (changed.size > 0) report('The server sent null where a value is needed', type, [...changed])
}

/** What is no text or number can't be stored. The row does without it, and one that is here keeps its former value. */
export function leaveOutOddValues(type: SyncedType, rows: readonly SqlRow[]) {
  const changed = new Set<SqlRow>()
  for (const row of rows) {
    for (const name in row) {
      if (isSqlValue(row[name])) continue
      delete row[name]
      changed.add(row)
    }
  }
  if (changed.size > 0) report('The server sent values that can’t be stored', type, [...changed])
}

export type ToStatement = (row: SqlRow) => Statement

/**
 * Writes rows in one go. One that the schema refuses must not keep the others from arriving, now and with every later
 * sync: then each is written by itself. Gives the rows that are stored.
 */
export async function writeRows(
  manager: EntityManager,
  type: SyncedType,
  rows: readonly SqlRow[],
  toStatement: ToStatement,
): Promise<readonly SqlRow[]> {
  if (rows.length === 0) return rows
  const statements = rows.map(toStatement)
  if (await isTaken(manager.batch([['SAVEPOINT portion'], ...statements, ['RELEASE portion']]))) return rows

  await manager.batch([['ROLLBACK TO portion'], ['RELEASE portion']])
  const stored: SqlRow[] = []
  const leftOut: SqlRow[] = []
  for (const [index, row] of rows.entries()) {
    const list = (await isTaken(manager.query(...statements[index]!))) ? stored : leftOut
    list.push(row)
  }
  report('The server sent rows that can’t be stored', type, leftOut)
  return stored
}

/** Any other failure than a refusal, such as a full disk, goes on. */
async function isTaken(writing: Promise<unknown>): Promise<boolean> {
  try {
    await writing
    return true
  } catch (error) {
    if ((error as Error).message.includes('constraint failed')) return false
    throw error
  }
}

function report(message: string, { className }: SyncedType, rows: readonly SqlRow[]) {
  captureMessage(message, { mlwType: className, ids: rows.map((row) => row.api_id) })
}
