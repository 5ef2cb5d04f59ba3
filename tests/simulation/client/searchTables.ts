import { startTransaction } from '../../../src/database'
import type { SqlRow } from '../../../src/platform/storage/sqliteTypes'
import { SearchRepository } from '../../../src/repositories/search'

/** By search table: what names a row, and what an update leaves as it was. */
const TABLES: Record<string, { key: string[]; left: string[] }> = {
  changes_search: { key: ['id'], left: ['prod_num'] },
  ha_changes_search: { key: ['id'], left: ['prod_num'] },
  mu_changes_search: { key: ['id'], left: ['prod_num'] },
  inventory_search: { key: ['id'], left: ['episodic_char_id'] },
  characters_search: { key: ['id', 'char_id'], left: [] },
  actors_search: { key: ['id', 'episodic_character_id'], left: [] },
  scenes_search: { key: ['scene_api_id'], left: [] },
  sets_search: { key: ['id'], left: [] },
}

/** Actors come before their characters. */
const SOURCES = [
  'episodic_actors',
  'episodic_characters',
  'characters',
  'changes',
  'ha_changes',
  'mu_changes',
  'episodic_items',
  'episodic_props',
  'set_pieces',
  'scenes',
  'sets',
]

/** Where the search tables differ from newly filled ones. */
export async function checkSearchTables(): Promise<string[]> {
  const problems: string[] = []
  const undone = new Error('undone')
  const work = startTransaction(async (manager) => {
    const stored = new Map<string, SqlRow[]>()
    for (const table in TABLES) {
      stored.set(table, await manager.query(`SELECT * FROM ${table}`))
      await manager.query(`DELETE FROM ${table}`)
    }
    for (const source of SOURCES) {
      const rows = await manager.query(`SELECT api_id FROM ${source} WHERE api_id IS NOT NULL`)
      const ids = rows.map((row) => row.api_id as number)
      await manager.getCustomRepository(SearchRepository).afterInsert(source, [], ids)
    }
    for (const [table, rows] of stored)
      problems.push(...compare(table, rows, await manager.query(`SELECT * FROM ${table}`)))
    throw undone
  })
  await work.catch((error) => {
    if (error !== undone) throw error
  })
  return problems
}

function compare(table: string, stored: readonly SqlRow[], fresh: readonly SqlRow[]): string[] {
  const { key, left } = TABLES[table]!
  const nameOf = (row: SqlRow) => `${table} ${key.map((column) => row[column]).join()}`
  const rows = new Map<string, SqlRow[]>()
  for (const row of stored) rows.set(nameOf(row), [...(rows.get(nameOf(row)) ?? []), row])

  const problems = fresh.flatMap((row) => {
    const found = rows.get(nameOf(row)) ?? []
    rows.delete(nameOf(row))
    // Each deleted character leaves its actor a row without one.
    const mayRepeat = row.episodic_character_id === null && found.length > 0
    if (found.length !== 1 && !mayRepeat) return `${nameOf(row)} is there ${found.length} times`
    return Object.keys(row).flatMap((column) =>
      left.includes(column) || String(row[column]) === String(found[0]![column])
        ? []
        : `${nameOf(row)}: ${column} is ${found[0]![column]}, not ${row[column]}`,
    )
  })
  // Characters deleted here, and actors whose last character is gone, leave rows that no search shows.
  if (table === 'characters_search' || table === 'actors_search') return problems
  return [...problems, ...[...rows.keys()].map((name) => `${name} names nothing`)]
}
