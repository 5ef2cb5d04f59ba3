import { migration, type Migration } from './migration'
import type { SchemaEditor } from './schemaEditor'

// What a device keeps for itself, and no server hears of.

const TABLES = {
  // Notes whose records are gone, by author and what they were on, until the author has read them.
  lost_notes: 'user_id int NOT NULL, thing text NOT NULL, note text NOT NULL, PRIMARY KEY (user_id, thing)',
  // What the server last had of rows that were changed here since, until it sends them back.
  known_rows: 'id char(36) NOT NULL PRIMARY KEY, fields text NOT NULL',
  // The last typed version of each text that saves itself.
  stored_texts: 'place text NOT NULL PRIMARY KEY, version int NOT NULL',
  // A file goes up from the user who took the photo or drew on it last. That is the row's `last_updated_user`, until somebody
  // else writes a caption: from then on this table knows whose file it is, and whether the server expects it. It also knows of
  // captions that the owner writes while the server expects the file.
  upload_owners: `picture_id char(36) NOT NULL PRIMARY KEY REFERENCES pictures(id) ON DELETE CASCADE,
    user_id int NOT NULL, announced int NOT NULL`,
  // Waiting photos whose rows the server has given another time than they were sent with: it does so again for the file.
  restamped_photos: 'picture_id char(36) NOT NULL PRIMARY KEY REFERENCES pictures(id) ON DELETE CASCADE',
}

/** Former versions made these tables at each start, so that databases may have any of them. */
export const deviceTables: Migration = {
  name: 'DeviceTables1798163400000',
  async up(schema) {
    for (const trigger of ['photo_captioned', 'waiting_photo_captioned', 'photo_drawn_on']) {
      await schema.run(`DROP TRIGGER IF EXISTS ${trigger}`)
    }
    await schema.run('DROP TABLE IF EXISTS own_notes')
    for (const [table, definition] of Object.entries(TABLES)) await makeTable(schema, table, definition)
    // A time of day was kept in another form than the tables have it.
    await schema.run(`UPDATE known_rows SET fields = json_remove(fields, '$.fitting_time') WHERE json_valid(fields)`)
    // Photos of old databases may lack the local id by which these tables know them.
    await schema.run(
      `UPDATE pictures SET id = lower(
         hex(randomblob(4)) || '-' || hex(randomblob(2)) || '-4' || substr(hex(randomblob(2)), 2) || '-a' ||
         substr(hex(randomblob(2)), 2) || '-' || hex(randomblob(6)))
       WHERE id IS NULL AND upload = 1`,
    )
    await schema.run(
      `CREATE TRIGGER waiting_photo_captioned BEFORE UPDATE OF last_updated_user ON pictures
       WHEN OLD.upload = 1 AND (OLD.dirty IS NULL OR NEW.last_updated_user <> OLD.last_updated_user)
       BEGIN
         INSERT OR IGNORE INTO upload_owners VALUES (NEW.id, OLD.last_updated_user, OLD.dirty IS NULL);
       END`,
    )
    // Only who draws, and who has sent the file, writes this column.
    await schema.run(
      `CREATE TRIGGER photo_drawn_on AFTER UPDATE OF upload ON pictures
       BEGIN
         DELETE FROM upload_owners WHERE picture_id = NEW.id;
       END`,
    )
  },
}

/** Rows of a former one that don't fit are left behind: they must not keep the application from opening. */
async function makeTable(schema: SchemaEditor, table: string, definition: string) {
  const readColumns = async () =>
    (await schema.run('SELECT name FROM pragma_table_info(?)', [table])).map(({ name }) => name)
  const former = await readColumns()
  if (former.length > 0) await schema.run(`ALTER TABLE ${table} RENAME TO former_${table}`)
  await schema.run(`CREATE TABLE ${table} (${definition})`)
  if (former.length === 0) return
  const common = (await readColumns()).filter((name) => former.includes(name)).join()
  if (common) await schema.run(`INSERT OR IGNORE INTO ${table} (${common}) SELECT ${common} FROM former_${table}`)
  await schema.run(`DROP TABLE former_${table}`)
}

/** Rows as they went up last, until the server's answer is stored: nobody else knows whether they have arrived. */
export const sentRows = migration(
  'SentRows1798163400001',
  `CREATE TABLE sent_rows (
    id char(36) NOT NULL PRIMARY KEY,
    user_id int NOT NULL,
    type_id int NOT NULL,
    fields text NOT NULL
  )`,
)
