import { expect, test } from 'vitest'
import type { SqliteDatabase } from '../platform/storage/sqliteTypes'
import { sqlite } from '../platform/storage/sqlite.node'
import { SchemaEditor } from './schemaEditor'

async function openSample(fileName: string) {
  const database = await sqlite.open(fileName, () => {})
  await database.batch([
    ['CREATE TABLE shows (api_id integer PRIMARY KEY)'],
    [
      `CREATE TABLE scenes (
        api_id integer PRIMARY KEY, id char(36) UNIQUE, show_id int NOT NULL, "set" int NOT NULL DEFAULT 0,
        title text DEFAULT 'Day, one', made datetime DEFAULT (date('now')), cost decimal(10,2), old_show_id int,
        FOREIGN KEY (show_id) REFERENCES shows(api_id) ON DELETE CASCADE,
        FOREIGN KEY (old_show_id) REFERENCES shows(api_id) ON UPDATE SET NULL
      )`,
    ],
    ['CREATE INDEX scenes_show_id ON scenes(show_id)'],
    ['CREATE INDEX scenes_set ON scenes("set")'],
    ['CREATE TRIGGER scene_added AFTER INSERT ON scenes BEGIN INSERT INTO notes VALUES (NEW.api_id); END'],
    ['CREATE TABLE notes (scene_id int, FOREIGN KEY (scene_id) REFERENCES scenes(api_id))'],
    ['INSERT INTO shows VALUES (1)'],
    [`INSERT INTO scenes (api_id, id, show_id, cost) VALUES (12, 'a', 1, 2.5), (13, NULL, 1, NULL)`],
    ['INSERT INTO notes VALUES (12)'],
  ])
  return database
}

async function describe(database: SqliteDatabase) {
  const [columns = [], uniqueColumns, indexes, foreignKeys = [], rows] = await database.batch([
    ['PRAGMA table_xinfo(scenes)'],
    [`SELECT c.name FROM pragma_index_list('scenes') i, pragma_index_info(i.name) c WHERE i.origin = 'u' ORDER BY 1`],
    [`SELECT sql FROM sqlite_master WHERE type <> 'table' AND tbl_name = 'scenes' AND sql IS NOT NULL`],
    ['PRAGMA foreign_key_list(scenes)'],
    ['SELECT * FROM scenes'],
  ])
  return { columns, uniqueColumns, indexes, foreignKeys, rows }
}

test('a changed column leaves the rest of the table, and what refers to it, as it was', async () => {
  const database = await openSample('column')
  const before = await describe(database)

  await new SchemaEditor(database).changeColumns('scenes', { api_id: 'integer UNIQUE', title: 'varchar(100)' })

  expect(await describe(database)).toEqual({
    ...before,
    columns: before.columns.map((column) => {
      if (column.name === 'api_id') return { ...column, pk: 0 }
      if (column.name === 'title') return { ...column, type: 'varchar(100)', dflt_value: null }
      return column
    }),
    uniqueColumns: [{ name: 'api_id' }, { name: 'id' }],
  })
  await database.run('PRAGMA foreign_keys = on')
  await expect(database.run('DELETE FROM scenes WHERE api_id = 12')).rejects.toThrow('FOREIGN KEY')
  await expect(database.run('INSERT INTO notes VALUES (13)')).resolves.toBeDefined()
})

test('a foreign key is found by its column', async () => {
  const database = await openSample('foreign key')
  const schema = new SchemaEditor(database)

  await schema.dropForeignKey('scenes', 'show_id')
  const kept = { from: 'old_show_id', on_update: 'SET NULL', on_delete: 'NO ACTION' }
  expect((await describe(database)).foreignKeys).toEqual([expect.objectContaining(kept)])
  await expect(schema.dropForeignKey('scenes', 'show_id')).rejects.toThrow('scenes.show_id has no foreign key')

  await schema.addForeignKey('scenes', 'show_id', 'REFERENCES shows(api_id) ON DELETE CASCADE')
  await database.run('PRAGMA foreign_keys = on')
  await database.run('DELETE FROM notes')
  await database.run('DELETE FROM shows')
  expect((await describe(database)).rows).toEqual([])
})

test('a column that the table lacks is refused', async () => {
  const schema = new SchemaEditor(await openSample('missing column'))
  await expect(schema.changeColumns('scenes', { colour: 'text' })).rejects.toThrow('no such column')
})
