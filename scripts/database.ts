/** Writes the database file that is packaged with the application: a first start has nothing to migrate. */
import { mkdirSync, renameSync, writeFileSync } from 'node:fs'
import { closeDb, openDb } from '../src/localDatabase'
import { files, sqlite } from '../src/platform/sqlite.node'

async function writeDatabase(path: string) {
  await openDb()
  await closeDb()
  const [name = ''] = files.keys()
  const database = await sqlite.open(name, () => {})
  await database.run('VACUUM')
  await database.close()
  mkdirSync('www', { recursive: true })
  writeFileSync(`${path}.new`, files.get(name)!)
  renameSync(`${path}.new`, path)
}

void writeDatabase('www/mlw-mobile.db')
