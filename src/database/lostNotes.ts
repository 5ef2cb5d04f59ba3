import type { Statement } from '../platform/storage/sqliteTypes'

/** Notes whose records are gone, by author and what they were on, until the author has read them. */
export const lostNoteStatements: readonly Statement[] = [
  [
    `CREATE TABLE IF NOT EXISTS lost_notes (
      user_id int NOT NULL,
      thing text NOT NULL,
      note text NOT NULL,
      PRIMARY KEY (user_id, thing)
    )`,
  ],
  // What the server last had of rows that were changed here since, until it sends them back: they tell what of a text nobody
  // else has read. NULL when the server had nothing.
  [`CREATE TABLE IF NOT EXISTS known_rows (id char(36) NOT NULL PRIMARY KEY, fields text)`],
]
