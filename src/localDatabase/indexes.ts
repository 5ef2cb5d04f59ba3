import type { Statement } from '../platform/sqliteTypes'

/** By table, columns that nearly every query looks rows up by, and that the migrations leave without an index. */
const COLUMNS: Record<string, string[]> = {
  scenes: ['api_id'],
  characters: ['api_id'],
  script_locations: ['api_id'],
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

export const indexStatements: readonly Statement[] = Object.entries(COLUMNS).flatMap(([table, columns]) =>
  columns.map((column): Statement => [`CREATE INDEX IF NOT EXISTS ${table}_${column} ON ${table}(${column})`]),
)
