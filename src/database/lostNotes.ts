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
]
