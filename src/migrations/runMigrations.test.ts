import { expect, test } from 'vitest'
import type { SqliteDatabase } from '../platform/storage/sqliteTypes'
import { sqlite } from '../platform/storage/sqlite.node'
import { migration } from './migration'
import { runMigrations } from './runMigrations'

const scenes = migration('Scenes0000000000001', 'CREATE TABLE scenes (name text)')
const notes = migration('Notes0000000000002', 'CREATE TABLE notes (name text)', 'INSERT INTO scenes VALUES (1)')
const brokenNotes = { ...notes, up: migration('', 'CREATE TABLE notes (name text)', 'DROP TABLE missing').up }
const sets = migration('Sets0000000000003', 'CREATE TABLE sets (name text)')

async function tables(database: SqliteDatabase) {
  const { rows } = await database.run(`SELECT name FROM sqlite_master WHERE type = 'table' ORDER BY name`)
  return rows.map((row) => row.name)
}

async function recorded(database: SqliteDatabase) {
  const { rows } = await database.run('SELECT name FROM migrations ORDER BY rowid')
  return rows.map((row) => row.name)
}

test('a failing migration leaves nothing behind and stops the run; the next run goes on from there', async () => {
  const database = await sqlite.open('failing', () => {})

  await expect(runMigrations(database, [sets, brokenNotes, scenes])).rejects.toThrow('no such table: missing')
  expect(await tables(database)).toEqual(['migrations', 'scenes'])
  expect(await recorded(database)).toEqual([scenes.name])

  await runMigrations(database, [sets, notes, scenes])
  expect(await recorded(database)).toEqual([scenes.name, notes.name, sets.name])
})

test('a commit that fails is rolled back', async () => {
  const database = await sqlite.open('commit', () => {})
  const fullDisk: SqliteDatabase = {
    ...database,
    run: (sql, parameters) =>
      sql === 'COMMIT' ? Promise.reject(new Error('disk full')) : database.run(sql, parameters),
  }

  await expect(runMigrations(fullDisk, [scenes])).rejects.toThrow('disk full')
  await runMigrations(database, [scenes])
  expect(await recorded(database)).toEqual([scenes.name])
})
