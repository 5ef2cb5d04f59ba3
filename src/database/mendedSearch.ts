import { isDatabaseDamaged } from '../platform/reporting/appErrors'
import { captureException } from '../platform/reporting/errorReporting'
import type { SqliteDatabase } from '../platform/storage/sqliteTypes'

/**
 * Returns a database whose `run` repairs the search indexes. If a statement fails because a full-text index is damaged,
 * all such indexes are rebuilt from the rows of their tables, and the statement runs again. Only a COMMIT fails even
 * then, since SQLite has already rolled back its transaction. `batch` repairs nothing.
 */
export function withMendedSearch(database: SqliteDatabase): SqliteDatabase {
  return {
    ...database,
    run: (...statement) =>
      database.run(...statement).catch(async (error) => {
        if (!isDatabaseDamaged(error) || !(await isAllElseWhole(database))) throw error
        captureException(error)
        await rebuildIndexes(database)
        return database.run(...statement)
      }),
  }
}

/** Whether only full-text indexes are damaged. "ok" counts as yes, since `quick_check` overlooks some of their damage. */
async function isAllElseWhole(database: SqliteDatabase): Promise<boolean> {
  const { rows } = await database.run('PRAGMA quick_check')
  return rows.every((row) => /^(ok$|malformed inverted index for FTS4 table)/.test(String(row.quick_check)))
}

async function rebuildIndexes(database: SqliteDatabase) {
  const { rows } = await database.run(`SELECT name FROM sqlite_master WHERE sql LIKE 'CREATE VIRTUAL TABLE%'`)
  for (const { name } of rows) await database.run(`INSERT INTO ${name}(${name}) VALUES('rebuild')`)
}
