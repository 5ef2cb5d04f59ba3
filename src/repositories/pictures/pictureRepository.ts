import { type ExpressionBuilder, sql } from 'kysely'
import { Picture } from '../../entities/pictures'
import type { EntityManager, Tables } from '../../database'

type ServerId = Pick<Picture, 'api_id'>

export class PictureRepository {
  constructor(readonly manager: EntityManager) {}

  async getPictureByApiId(apiId: number | null): Promise<Picture | null> {
    const row = await this.manager.db.selectFrom('pictures').selectAll().where('api_id', '=', apiId).executeTakeFirst()
    return row ? new Picture(row) : null
  }

  /**
   * Whether files of this name have still to go up. The photo may have two rows for a while: that of the user who took it,
   * and one that came from the server for another user of the device.
   */
  async isWaiting(fileName: string | null): Promise<boolean> {
    const row = await this.manager.db
      .selectFrom('pictures')
      .select('id')
      .where('file_name', '=', fileName)
      .where('upload', '=', 1)
      .limit(1)
      .executeTakeFirst()
    return row !== undefined
  }

  /** Those who have signed in on this device: each may have copies with their name. */
  async listUserIds(): Promise<number[]> {
    const rows = await this.manager.query('SELECT DISTINCT user_id FROM perms_last_sync')
    return rows.map(({ user_id }) => Number(user_id))
  }

  // The marks of the transfers are the device's own: they leave `dirty` and the time of the last change alone. A picture
  // without a server id has no row for them.

  /** Not for a photo that was drawn on since it was read: it has still to go up. */
  async markUploaded(sent: Picture, watermarked: boolean, isWhole: boolean): Promise<void> {
    const current = await this.getPictureByApiId(sent.api_id)
    const isSame = Object.is(current?.last_updated_time?.valueOf(), sent.last_updated_time?.valueOf())
    if (!isSame && !(await this.isOnlyCaptioned(current))) return
    await this.withServerId(sent)
      .set({
        upload: 0,
        upload_attempts: 0,
        // Captions of others hide whether they have drawn too: the file counts as missing until the server has the last one.
        needs_upload: sql`needs_upload OR EXISTS (SELECT 1 FROM upload_owners WHERE picture_id = pictures.id)`,
        ...(watermarked && { uploaded_not_downloaded: 1 }),
        ...(!isWhole && { downloaded: 0 }),
      })
      .execute()
  }

  /** Whether nobody has drawn on the photo since the server knows that its file comes. */
  private async isOnlyCaptioned(picture: Picture | null): Promise<boolean> {
    const sql = 'SELECT 1 FROM upload_owners WHERE announced AND picture_id = ?'
    return picture !== null && (await this.manager.query(sql, [picture.id])).length > 0
  }

  async markUploadAttempt(picture: ServerId): Promise<void> {
    await this.withServerId(picture)
      .set((eb) => ({ upload_attempts: eb('upload_attempts', '+', 1) }))
      .execute()
  }

  /**
   * Tells whether the row was changed: it isn't when the photo has been drawn on meanwhile. Once a watermarked copy is
   * here the plain one is still missing, for the day when the watermark is lifted.
   */
  async markDownloaded(picture: ServerId, watermarked: boolean): Promise<boolean> {
    const { numUpdatedRows } = await this.withServerId(picture)
      .set(watermarked ? { downloaded: 0, uploaded_not_downloaded: 0 } : { downloaded: 1 })
      .where(isSettled)
      .executeTakeFirstOrThrow()
    return numUpdatedRows > 0n
  }

  async listWaiting(): Promise<Picture[]> {
    const rows = await this.manager.db.selectFrom('pictures').selectAll().where('upload', '=', 1).execute()
    return rows.map((row) => new Picture(row))
  }

  /** Photos without a file among these can't go up any more. */
  async forgetUploads(namesHere: ReadonlySet<string | null>): Promise<void> {
    for (const { id, file_name, mobile_file_name } of await this.listWaiting()) {
      if (namesHere.has(file_name) || namesHere.has(mobile_file_name)) continue
      await this.manager.db.updateTable('pictures').set({ upload: 0 }).where('id', '=', id).execute()
    }
  }

  async forgetDownloads(): Promise<void> {
    await this.manager.db.updateTable('pictures').set({ downloaded: 0 }).where(isSettled).execute()
  }

  async markDownloadAttempt(picture: ServerId): Promise<void> {
    await this.withServerId(picture)
      .set((eb) => ({ download_attempts: eb('download_attempts', '+', 1) }))
      .execute()
  }

  private withServerId({ api_id }: ServerId) {
    return this.manager.db.updateTable('pictures').where('api_id', '=', api_id)
  }
}

/** Its file has not to go up. */
const isSettled = (eb: ExpressionBuilder<Tables, 'pictures'>) => eb.or([eb('upload', '=', 0), eb('upload', 'is', null)])
