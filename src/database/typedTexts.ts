import type { Statement } from '../platform/storage/sqliteTypes'

/** What the device has to know of texts that people type here, and the tables of the texts don't tell. */
export const typedTextStatements = [
  // What somebody has written in notes that they have begun here, in the order of writing, and the whole note with it. It is
  // counted how often a text went to the server: 0, 1 or more. One that came back in a colleague's was read.
  `CREATE TABLE IF NOT EXISTS own_notes (
    note_id char(36) NOT NULL,
    text text NOT NULL,
    whole text NOT NULL,
    exchanges int NOT NULL DEFAULT 0,
    was_read int NOT NULL DEFAULT 0
  )`,
  'CREATE INDEX IF NOT EXISTS own_notes_note_id ON own_notes(note_id)',
  // The last typed version of each text that saves itself.
  `CREATE TABLE IF NOT EXISTS stored_texts (
    place text NOT NULL PRIMARY KEY,
    version int NOT NULL
  )`,
].map((sql): Statement => [sql])
