import dayjs from 'dayjs'
import { captureException, captureMessage, captureUnlinkPictureError } from '../../platform/reporting/errorReporting'
import { Picture } from '../../entities/pictures'
import { type EntityManager, startTransaction } from '../../database'
import type { SqlRow, Statement } from '../../platform/storage/sqliteTypes'
import { isPlainName, movePicture, pictures, unlinkSmallCopies } from '../../repositories/pictures'

/** What the server's changes to pictures mean for their files on this device. */
export class PictureChanges {
  private readonly fileWork: (() => Promise<void>)[] = []
  private readonly outdated: Picture[] = []
  private readonly marks: Statement[] = []

  constructor(
    private readonly watermarked: boolean,
    private readonly userId: number | null,
  ) {}

  /** The values to store in the row of a picture that the device has. `wasSent`: the server has just got it from here. */
  merge(incoming: SqlRow, local: SqlRow, wasSent: boolean): SqlRow {
    const row: SqlRow = { ...withUsableName(incoming, local), download_attempts: 0 }
    const renamed = 'file_name' in row && row.file_name !== local.file_name
    const isChanged = isAnotherChange(incoming, local)
    if (local.upload) {
      // Else it tells of others: it has a file already, which was drawn elsewhere, or somebody has written a caption.
      const isOurs = incoming.needs_upload === 1 && incoming.last_updated_user === local.last_updated_user
      const isRestamped = wasSent && isChanged && isOurs
      if (isRestamped) this.marks.push(['INSERT OR IGNORE INTO restamped_photos VALUES (?)', [local.id!]])
      return this.mergeWaiting(row, local, renamed)
    }
    if (local.restamped) this.marks.push(['DELETE FROM restamped_photos WHERE picture_id = ?', [local.id!]])
    // The first row after an upload tells of that.
    const isEcho = local.restamped && incoming.last_updated_user === local.last_updated_user
    const isDrawnOn = incoming.needs_upload === 0 && (local.needs_upload === 1 || (isChanged && !isEcho))
    if (renamed || isDrawnOn) {
      row.downloaded = 0
      this.outdated.push(new Picture({ ...local, ...row }))
    }
    if (renamed) this.unlink(local)
    return row
  }

  /** Files of a picture that was deleted here may have stayed, when the application ended at that moment. */
  takeBack(row: SqlRow) {
    this.outdated.push(new Picture(row))
  }

  /** Deletes the files of a picture that has others now, or is gone. */
  unlink(local: SqlRow) {
    this.fileWork.push(() => pictures.unlink(new Picture(local), this.userId).catch(captureUnlinkPictureError))
  }

  /** The server has still to get the file from here: a colleague's new caption must not stop that. */
  private mergeWaiting(row: SqlRow, local: SqlRow, renamed: boolean): SqlRow {
    const { last_updated_user, last_updated_time, downloaded, needs_upload, ...merged } = row
    if (renamed) {
      merged.mobile_file_name = local.file_name!
      const newName = row.file_name as string
      const move = () => movePicture(new Picture(local), newName, this.watermarked)
      this.fileWork.push(() => startTransaction(move).catch(captureException))
    }
    return merged
  }

  /** Before the commit: old copies can be fetched again, and nothing else tells later that they are old. */
  async finish(manager: EntityManager): Promise<void> {
    await manager.batch(this.marks)
    await unlinkSmallCopies(this.outdated)
  }

  /** Moves and deletes files. Only once the rows are committed: a rollback would not bring files back. */
  async changeFiles(): Promise<void> {
    for (const work of this.fileWork) await work()
  }
}

/** A name that leads to no file changes nothing: the photo keeps the one under which its files are here. */
function withUsableName(incoming: SqlRow, local: SqlRow): SqlRow {
  const { file_name } = incoming
  if (file_name === undefined || file_name === local.file_name || isPlainName(file_name as string | null))
    return incoming
  captureMessage('The server sent an unusable file name', { mlwType: 'Pictures', api_id: local.api_id, file_name })
  return { ...incoming, file_name: local.file_name! }
}

/** Some servers keep times without fractions of a second. */
function isAnotherChange(incoming: SqlRow, local: SqlRow): boolean {
  const time = dayjs.utc(incoming.last_updated_time as string)
  const distance = Math.abs(time.diff(local.last_updated_time as string))
  const tolerance = time.millisecond() === 0 ? 1000 : 0
  return incoming.last_updated_user !== local.last_updated_user || distance > tolerance
}
