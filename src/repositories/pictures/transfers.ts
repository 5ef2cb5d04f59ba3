import { SentryError } from '../../platform/reporting/appErrors'
import { captureException, captureUnlinkPictureError } from '../../platform/reporting/errorReporting'
import type { Picture } from '../../entities/pictures'
import { getCustomRepository, startTransaction } from '../../database'
import { fileSystem } from '../../platform/storage/fileSystem'
import {
  findLargeFile,
  getPictureFilePath,
  hasLargeFile,
  isDownloaded,
  listPictures,
  moveFile,
  movePicture,
  PICTURE_SIZES,
  PICTURES_FILE_PATH,
  type PictureSize,
  unlinkPicture,
  unlinkPlainFiles,
} from './pictureFiles'
import { PictureRepository } from './pictureRepository'

const reading = () => getCustomRepository(PictureRepository)

/** Each change is a transaction of its own. */
function writing<T>(write: (repository: PictureRepository) => Promise<T>): Promise<T> {
  return startTransaction((manager) => write(manager.getCustomRepository(PictureRepository)))
}

/**
 * Changes the files of a photo, but not when they have still to go up. Whoever draws on a photo marks its row first: in the
 * queue nothing comes between the look at the mark and the work.
 */
const unlessWaiting =
  ({ file_name }: Picture, work: (repository: PictureRepository) => Promise<void>) =>
  async (repository: PictureRepository): Promise<void> => {
    if (!(await repository.isWaiting(file_name))) await work(repository)
  }

let isRenamingFinished = false

export const pictures = {
  getPictureByApiId: async (apiId: number) => (await reading()).getPictureByApiId(apiId),

  /** The application may have ended while the photo's files were being renamed: those that are missing are fetched then. */
  async markUploaded(sent: Picture, watermarked: boolean): Promise<void> {
    const isWhole = await isDownloaded(sent, false, null)
    await writing((repository) => repository.markUploaded(sent, watermarked, isWhole))
  },

  markUploadAttempt: (picture: Picture) => writing((repository) => repository.markUploadAttempt(picture)),
  markDownloadAttempt: (picture: Picture) => writing((repository) => repository.markDownloadAttempt(picture)),

  /**
   * Puts a file that the server sent where it belongs, and gives its path. It is thrown away when the photo was drawn on
   * or deleted in the meantime, or when another load has brought all of it: that may be newer.
   */
  async storeDownload(
    file: string,
    picture: Picture,
    size: PictureSize | null | undefined,
    watermarked: boolean,
    userId: number,
  ): Promise<string> {
    try {
      if (!(await isImage(file))) throw new SentryError('The server sent no image', { pictureId: picture.api_id })
      const current = await (await reading()).getPictureByApiId(picture.api_id!)
      const path = getPictureFilePath(current ?? picture, size, watermarked, userId)
      if (!current) return path
      const take = unlessWaiting(current, async (repository) => {
        // The row tells nothing of watermarked copies.
        const isWhole = !watermarked && (await repository.getPictureByApiId(picture.api_id))?.downloaded
        if (isWhole && !picture.downloaded) return
        await moveFile(file, path)
        if (isWhole || size === 400) return
        // They may lack what others have drawn. The small copy is fetched next, the other large one never.
        for (const other of PICTURE_SIZES.filter((each) => each !== (size || 'FULL'))) {
          await fileSystem.delete(getPictureFilePath(current, other, watermarked, userId))
        }
      })
      // Only a photo that is here can be drawn on. One that a screen waits for must not wait for the queue.
      if (await hasLargeFile(current, watermarked, userId)) await writing(take)
      else await take(await reading())
      return path
    } finally {
      await fileSystem.delete(file)
    }
  },

  /** To be called after each download: the picture counts as downloaded once the small copy and a larger file are here. */
  async markDownloaded(picture: Picture, watermarked: boolean, userId: number): Promise<void> {
    // Looked at in the queue: a load before this one may have found the photo changed or renamed, and its small copy old.
    const isMarked = await writing(async (repository) => {
      const current = await repository.getPictureByApiId(picture.api_id)
      const isHere = current?.file_name === picture.file_name && (await isDownloaded(picture, watermarked, userId))
      return isHere && repository.markDownloaded(picture, watermarked)
    })
    if (!isMarked || !watermarked) return
    await writing(unlessWaiting(picture, () => unlinkPlainFiles(picture))).catch(captureUnlinkPictureError)
  },

  /**
   * A new phone gets the rows out of the backup of the former one, but no photos: then the mark in their folder is missing,
   * and all are fetched again, also those that still had to go up: the former phone may have sent them since.
   */
  async recoverFromBackup(): Promise<void> {
    const mark = `${PICTURES_FILE_PATH}/files-are-here`
    if (await fileSystem.exists(mark)) return
    await writing(async (repository) => {
      await repository.forgetUploads(new Set(await listPictures()))
      await repository.forgetDownloads()
    })
    await fileSystem.makeFolder(PICTURES_FILE_PATH)
    await fileSystem.write(mark, new Uint8Array())
  },

  /**
   * The application may have ended while photos that wait for their upload were being given new names by the server, or
   * before a drawing was in its place. Only the first call after its start finds any.
   */
  async finishRenaming(): Promise<void> {
    if (isRenamingFinished) return
    await writing(async (repository) => {
      const waiting = await repository.listWaiting()
      if (waiting.length === 0) return
      for (const picture of waiting) {
        const former = { ...picture, file_name: picture.mobile_file_name }
        if ((await repository.isWaiting(former.file_name)) || !(await findLargeFile(former))) continue
        await movePicture(former, picture.file_name!, false).catch(captureException)
      }
      await repository.forgetUploads(new Set(await listPictures()))
    })
    isRenamingFinished = true
  },

  /** Deletes the files of a picture whose row is gone or has another file name now, unless they have still to go up. */
  async unlink(picture: Picture, userId: number | null): Promise<void> {
    await writing(
      unlessWaiting(picture, async (repository) => {
        const others = (await repository.listUserIds()).filter((id) => id !== userId)
        await unlinkPicture(picture, userId, ...others)
      }),
    )
  },
}

/** JPEG, PNG, GIF, WebP and HEIC. Some networks answer everything with a page to log in at. */
const IMAGE = /^(\xff\xd8\xff|\x89PNG|GIF8|RIFF....WEBP|....ftyp)/s

async function isImage(file: string): Promise<boolean> {
  for await (const start of fileSystem.readChunks(file, 12)) return IMAGE.test(String.fromCharCode(...start))
  return false
}
