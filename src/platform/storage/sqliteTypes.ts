/** What the SQLite engines of all platforms have in common. They agree to the letter on binding, errors and results. */

/** The database of the application. */
export const DATABASE_FILE = 'mlw-mobile.db'

export type SqlValue = string | number | null
export type SqlRow = Record<string, SqlValue>
export type Statement = readonly [sql: string, parameters?: readonly SqlValue[]]

/** Calls are served one after another, in the order in which they were made. */
export interface SqliteDatabase {
  /** Runs one statement. `changes` is the number of rows that it inserted, updated or deleted. */
  run(sql: string, parameters?: readonly SqlValue[]): Promise<{ rows: SqlRow[]; changes: number }>
  /** Runs all statements in one call, in order, and stops at the first failure. One list of rows a statement. */
  batch(statements: readonly Statement[]): Promise<SqlRow[][]>
  close(): Promise<void>
}

export interface SqliteEngine {
  /**
   * Opens the named database file; a missing one starts as a copy of the packaged database.
   * `onWaiting` is called when another page of the browser has the file: the call goes on once that page is closed.
   */
  open(fileName: string, onWaiting: () => void): Promise<SqliteDatabase>
  /** The file stays until `deleteFile`, but is opened no more: a new one takes its place. */
  setAside(fileName: string): Promise<void>
  /** With all that were set aside. */
  deleteFile(fileName: string): Promise<void>
}

/** The names of a database's files: the last one is in use, those before it were set aside. */
export function namesOf(fileName: string, exists: (name: string) => boolean): string[] {
  const names = [fileName]
  while (exists(nextName(names))) names.push(nextName(names))
  return names
}

export const nextName = (names: readonly string[]) => `${names[0]}.${names.length + 1}`

/** SQLite goes on reporting the last count of changes after statements that change no rows. */
export function changesRows(sql: string): boolean {
  return /^\s*(insert|update|delete|replace)\b/i.test(sql)
}

/** Engines refuse all else. */
export const isSqlValue = (value: unknown): value is SqlValue =>
  value === null || typeof value === 'string' || typeof value === 'number'
