import type { SqlRow, SqlValue } from '../platform/sqliteTypes'

// Statements for many rows at once: rows with the same columns give the same SQL, which a batch prepares only once.

export function insertRow(table: string, row: SqlRow): [string, SqlValue[]] {
  const columns = Object.keys(row)
  const places = columns.map(() => '?').join()
  return [`INSERT INTO "${table}" ("${columns.join('","')}") VALUES (${places})`, Object.values(row)]
}

export function updateRow(table: string, key: string, id: SqlValue, values: SqlRow): [string, SqlValue[]] {
  const assignments = Object.keys(values).join('" = ?,"')
  return [`UPDATE "${table}" SET "${assignments}" = ? WHERE "${key}" = ?`, [...Object.values(values), id]]
}
