import { EpisodicItem } from '../../src/entities/departments/inventory'
import { getManager, insertRow, startTransaction, updateRow } from '../../src/database'
import type { SqlRow } from '../../src/platform/storage/sqliteTypes'
import { BareDatabase } from './bareDatabase'
import { ratio } from './measure'

const { table } = EpisodicItem

const TEXT = 'As worn by the harbour master'
const MOMENT = '2026-05-04T10:00:00.000Z'
const VALUES: Record<string, string | number> = { int: 7, decimal: 12.5, varchar: TEXT, datetime: MOMENT }

/** Rows of a wide table in which every column has a value, except those that refer to other tables. */
const rows = Array.from({ length: 20_000 }, (_, index): SqlRow => {
  const columns = Object.entries(EpisodicItem.columns)
  const values = columns.map(([name, { kind }]) => [name, name.endsWith('_id') ? null : VALUES[kind]!])
  return { ...Object.fromEntries(values), id: `item ${index}`, api_id: index + 1, episodic_id: 1 }
})

const write = (sql: string) => startTransaction((manager) => manager.query(sql))

export async function insertRows(): Promise<number> {
  const database = await BareDatabase.create()
  return ratio({
    async before() {
      await write(`DELETE FROM ${table}`)
      database.run(`DELETE FROM ${table}`)
    },
    work: () => startTransaction((manager) => manager.batch(rows.map((row) => insertRow(table, row)))),
    bare() {
      database.run('BEGIN')
      const insert = database.prepare(insertRow(table, rows[0]!)[0])
      for (const row of rows) insert(Object.values(row))
      database.run('COMMIT')
    },
  })
}

export async function readEntities(): Promise<number> {
  const manager = await getManager()
  const read = () => manager.query(`SELECT * FROM ${table}`)
  return ratio({ work: async () => (await read()).map((row) => new EpisodicItem(row)), bare: read })
}

export async function saveSingleRows(): Promise<number> {
  const database = await BareDatabase.create()
  const few = rows.slice(0, 500)
  for (const row of few) database.prepare(insertRow(table, row)[0])(Object.values(row))
  const entities = few.map((row) => new EpisodicItem(row))
  const begin = database.prepare('BEGIN')
  const update = database.prepare(updateRow(table, 'id', '', few[0]!)[0])
  const commit = database.prepare('COMMIT')
  return ratio({
    work: () => Promise.all(entities.map((entity) => startTransaction((manager) => manager.save(entity)))),
    bare() {
      for (const row of few) {
        begin([])
        update([...Object.values(row), row.id])
        commit([])
      }
    },
  })
}
