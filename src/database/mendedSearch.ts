import { isDatabaseDamaged } from '../platform/reporting/appErrors'
import { captureException } from '../platform/reporting/errorReporting'
import type { SqliteDatabase } from '../platform/storage/sqliteTypes'

/**
 * SQLite calls the file damaged when only the index of a search table is. Such an index is made anew from the rows of its
 * table, and the statement runs once more. (A COMMIT has undone its transaction by then, and fails.)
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

/** The check overlooks some faults of the indexes in question. */
async function isAllElseWhole(database: SqliteDatabase): Promise<boolean> {
  const { rows } = await database.run('PRAGMA quick_check')
  return rows.every((row) => /^(ok$|malformed inverted index for FTS4 table)/.test(String(row.quick_check)))
}

async function rebuildIndexes(database: SqliteDatabase) {
  const { rows } = await database.run(`SELECT name FROM sqlite_master WHERE sql LIKE 'CREATE VIRTUAL TABLE%'`)
  for (const { name } of rows) await database.run(`INSERT INTO ${name}(${name}) VALUES('rebuild')`)
}
