import type { SqlRow, SqlValue } from '../platform/storage/sqliteTypes'

type Sql = (table: string, columns: readonly string[]) => string

/**
 * Makes `write` remember its last SQL for each table, and return the same string again for the same columns. The SQLite
 * engines look up prepared statements by their SQL, and find them faster by a string that they have seen before.
 */
function once(write: Sql): Sql {
  const latest = new Map<string, { columns: readonly string[]; sql: string }>()
  return (table, columns) => {
    const known = latest.get(table)
    if (known?.columns.length === columns.length && known.columns.every((name, index) => name === columns[index])) {
      return known.sql
    }
    const sql = write(table, columns)
    latest.set(table, { columns, sql })
    return sql
  }
}

const insertSql = once((table, columns) => {
  const places = columns.map(() => '?').join()
  return `INSERT INTO "${table}" ("${columns.join('","')}") VALUES (${places})`
})

const updateSql = once((table, columns) => {
  const [key, ...changed] = columns
  return `UPDATE "${table}" SET "${changed.join('" = ?,"')}" = ? WHERE "${key}" = ?`
})

export function insertRow(table: string, row: SqlRow): [string, SqlValue[]] {
  return [insertSql(table, Object.keys(row)), Object.values(row)]
}

export function updateRow(table: string, key: string, id: SqlValue, values: SqlRow): [string, SqlValue[]] {
  return [updateSql(table, [key, ...Object.keys(values)]), [...Object.values(values), id]]
}
