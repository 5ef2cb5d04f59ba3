/** Writes the database file that is packaged with the application: a first start has nothing to migrate. */
import { mkdirSync, renameSync, writeFileSync } from 'node:fs'
import { closeDb, type EntityManager, openDb, startTransaction } from '../src/localDatabase'
import { files, sqlite } from '../src/platform/sqlite.node'
import { DATABASE_FILE } from '../src/platform/sqliteTypes'

async function writeDatabase(path: string) {
  await openDb()
  await startTransaction(dropSearchIndexes)
  await closeDb()
  const database = await sqlite.open(DATABASE_FILE, () => {})
  await database.run('VACUUM')
  await database.close()
  mkdirSync('www', { recursive: true })
  writeFileSync(`${path}.new`, files.get(DATABASE_FILE)!)
  renameSync(`${path}.new`, path)
}

/** They lie inside the full-text tables, which belong to a device's own engine: it adds them at its first start. */
async function dropSearchIndexes(manager: EntityManager) {
  const indexes = await manager.query(
    `SELECT name FROM sqlite_master WHERE type = 'index' AND tbl_name LIKE '%_search_content'`,
  )
  for (const { name } of indexes) await manager.query(`DROP INDEX ${name}`)
}

void writeDatabase('www/mlw-mobile.db')
