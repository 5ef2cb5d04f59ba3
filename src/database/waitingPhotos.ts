import type { Statement } from '../platform/storage/sqliteTypes'

/** What the device has to know of photos whose files have still to go up, and their rows don't tell. */
export const waitingPhotoStatements = [
  // Photos of old databases may lack the local id by which the table knows them.
  `UPDATE pictures SET id = lower(
     hex(randomblob(4)) || '-' || hex(randomblob(2)) || '-4' || substr(hex(randomblob(2)), 2) || '-a' ||
     substr(hex(randomblob(2)), 2) || '-' || hex(randomblob(6)))
   WHERE id IS NULL AND upload = 1`,
  // A file goes up from the user who took the photo or drew on it last. That is the row's `last_updated_user`, until somebody
  // else writes a caption: from then on this table knows whose file it is, and whether the server expects it. It also knows of
  // captions that the owner writes while the server expects the file.
  `CREATE TABLE IF NOT EXISTS upload_owners (
    picture_id char(36) NOT NULL PRIMARY KEY REFERENCES pictures(id) ON DELETE CASCADE,
    user_id int NOT NULL,
    announced int NOT NULL
  )`,
  `CREATE TRIGGER IF NOT EXISTS waiting_photo_captioned BEFORE UPDATE OF last_updated_user ON pictures
   WHEN OLD.upload = 1 AND (OLD.dirty IS NULL OR NEW.last_updated_user <> OLD.last_updated_user)
   BEGIN
     INSERT OR IGNORE INTO upload_owners VALUES (NEW.id, OLD.last_updated_user, OLD.dirty IS NULL);
   END`,
  // Only who draws, and who has sent the file, writes this column.
  `CREATE TRIGGER IF NOT EXISTS photo_drawn_on AFTER UPDATE OF upload ON pictures
   BEGIN
     DELETE FROM upload_owners WHERE picture_id = NEW.id;
   END`,
  // Waiting photos whose rows the server has given another time than they were sent with: it does so again for the file.
  `CREATE TABLE IF NOT EXISTS restamped_photos (
    picture_id char(36) NOT NULL PRIMARY KEY REFERENCES pictures(id) ON DELETE CASCADE
  )`,
].map((sql): Statement => [sql])
