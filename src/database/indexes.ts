import type { Statement } from '../platform/storage/sqliteTypes'
import { entityIndex } from '../entities/entityIndex'

type ColumnsByTable = Record<string, string[]>

// Columns that many queries look rows up by, and that the migrations leave without an index.

const PACKAGED: ColumnsByTable = { scenes: ['api_id'], characters: ['api_id'], script_locations: ['api_id'] }

/** The packaged database comes without these: each device adds them at its first start. */
const OWN: ColumnsByTable = {
  pictures: ['file_name'],
  // A full-text table finds rows by their words alone. SQLite keeps them in an ordinary table, where keys can have an
  // index: its columns are named by place and name.
  actors_search_content: ['c0id', 'c1episodic_character_id'],
  changes_search_content: ['c0id'],
  characters_search_content: ['c0id', 'c1char_id'],
  ha_changes_search_content: ['c0id'],
  inventory_search_content: ['c0id'],
  mu_changes_search_content: ['c0id'],
  scenes_search_content: ['c0scene_api_id'],
  sets_search_content: ['c0id'],
}

const indexesOf = (columnsByTable: ColumnsByTable) =>
  Object.entries(columnsByTable).flatMap(([table, columns]) =>
    columns.map((column) => ({ name: `${table}_${column}`, place: `${table}(${column})` })),
  )

/** Every sync looks for what was changed here: a few rows, if any, of very large tables. */
const changedRows = entityIndex
  .filter(({ columns }) => 'dirty' in columns)
  .map(({ table }) => ({ name: `${table}_dirty`, place: `${table}(dirty) WHERE dirty IS NOT NULL` }))

const own = [...indexesOf(OWN), ...changedRows]

export const ownIndexes = own.map(({ name }) => name)

export const indexStatements = [...indexesOf(PACKAGED), ...own].map(({ name, place }): Statement => [
  `CREATE INDEX IF NOT EXISTS ${name} ON ${place}`,
])
