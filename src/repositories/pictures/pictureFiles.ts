import {
  MoveFileError,
  MovePictureError,
  MovePictureNotFoundError,
  SentryError,
  UnlinkPictureError,
} from '../../platform/reporting/appErrors'
import { captureException, captureUnlinkPictureError } from '../../platform/reporting/errorReporting'
import type { Picture } from '../../entities/pictures'
import type { Episodic, Permission } from '../../entities/shows'
import { onFileChange } from '../../platform/storage/fileChanges'
import { fileSystem } from '../../platform/storage/fileSystem'
import { images } from '../../platform/device/images'
import type { SourceImage } from '../../platform/device/imagesTypes'
import { randomUUID } from '../../platform/uuid'
import { isPlainName, pictureNameOf } from './fileNames'

// Each picture has up to three files, all in one folder. Photos of this device lie there as they were taken. Where the
// server draws the user's name into the photos that it sends, these copies have names of their own.

export const PICTURES_FILE_PATH = `${fileSystem.documents}/pictures`

/** Where photos of a user wait until they are saved, if the device has no library. A wipe deletes them with the others. */
export const getNewPhotosPath = (userId: number) => `${PICTURES_FILE_PATH}/new-${userId}`

/** The side in pixels of the square that a copy fits into, and the full-size file. */
export const PICTURE_SIZES = [400, 800, 'FULL'] as const
export type PictureSize = (typeof PICTURE_SIZES)[number]
/** No size at all means the full size too. */
type AnySize = PictureSize | 0 | '' | null | undefined

type Named = Pick<Picture, 'file_name'>
type Stored = Named & Pick<Picture, 'api_id'>
type Shown = Named & Pick<Picture, 'upload' | 'uploaded_not_downloaded'>

/** Whether the photos that the server sends of this show carry the user's name. */
export function isWatermarked(
  show: Pick<Episodic, 'watermark'> | null | undefined,
  permission: Pick<Permission, 'watermark'> | null | undefined,
): boolean {
  return Boolean(show?.watermark && permission?.watermark)
}

export function getWatermarkingFileName(fileName: string, size: AnySize, userId: number): string {
  const extension = getFileExtension(fileName)
  const name = extension === null ? fileName : fileName.slice(0, -extension.length - 1)
  return `${prefixOf(size)}${name}-u${userId}.${extension ?? ''}`
}

/** What follows the last dot; null without one. */
export function getFileExtension(nameOrAddress: string): string | null {
  return /\.([^.]*)$/.exec(nameOrAddress)?.[1] ?? null
}

export const isPng = (extension: string | null) => /^png$/i.test(extension ?? '')

export function getFilePathNoWatermarking(fileName: string, size?: AnySize): string {
  return pathOf(fileName, `${prefixOf(size)}${fileName}`)
}

/** Where a file from the server belongs. */
export function getPictureFilePath(
  { file_name }: Named,
  size: AnySize,
  watermarked: boolean,
  userId: number | null,
): string {
  const fileName = file_name ?? ''
  if (!watermarked || !userId) return getFilePathNoWatermarking(fileName, size)
  return pathOf(fileName, getWatermarkingFileName(fileName, size, userId))
}

const squareOf = (size: AnySize) => (size && size !== 'FULL' ? size : undefined)
const prefixOf = (size: AnySize) => (squareOf(size) ? `${size}__` : '')

function pathOf(fileName: string, storedName: string): string {
  if (!isPlainName(fileName)) {
    throw new SentryError("The picture's file name is not a plain name", { fileName })
  }
  return `${PICTURES_FILE_PATH}/${storedName}`
}

/**
 * The path of the file that shows the picture in this size, if it is here. A photo of this device is shown as it was
 * taken until the watermarked copy has replaced it, which the given row may not know yet.
 */
export async function pictureExists(
  picture: Shown,
  size: AnySize,
  watermarked: boolean,
  userId: number | null,
): Promise<string | null> {
  try {
    for (const marked of kindsOf(picture, watermarked)) {
      const path = getPictureFilePath(picture, size, marked, userId)
      // Others are fetched again when they can't be drawn. To ask for the size of each would slow galleries down.
      if (await (picture.upload ? hasContent(path) : fileSystem.exists(path))) return path
    }
  } catch (error) {
    captureException(error, { msg: 'error checking if a picture exists' })
  }
  return null
}

/** After a power cut the files of a photo that was just taken may be empty. */
const hasContent = async (path: string) => (await fileSystem.size(path)) > 0

/** Whether files with the user's name show the picture. */
function kindsOf({ upload, uploaded_not_downloaded }: Partial<Shown>, watermarked: boolean): boolean[] {
  return watermarked && (upload || uploaded_not_downloaded) ? [false, true] : [watermarked]
}

export type LargeSize = Exclude<PictureSize, 400>

/**
 * The largest file without the user's name. The small copy is none. A file that isn't shown to the user any more only
 * counts while its small copy is here: else it lacks what others have drawn.
 */
export async function findLargeFile(
  picture: Named & Partial<Shown>,
  watermarked = false,
): Promise<{ path: string; size: LargeSize } | null> {
  if (!isPlainName(picture.file_name)) return null
  const [isMarked] = kindsOf(picture, watermarked)
  if (isMarked && !(await isDownloaded(picture, false, null))) return null
  for (const size of ['FULL', 800] as const) {
    const path = getFilePathNoWatermarking(picture.file_name!, size)
    if (await hasContent(path)) return { path, size }
  }
  return null
}

/** Calls the listener when a file of the picture has changed, until the function that it gives is called. */
export function onPictureFileChange(fileName: string, listener: () => void): () => void {
  return onFileChange((path) => path.startsWith(PICTURES_FILE_PATH) && pictureNameOf(path) === fileName && listener())
}

/** The file names of the pictures that have a file here, of whatever size. */
export async function listPictures(): Promise<string[]> {
  return (await fileSystem.list(PICTURES_FILE_PATH)).map(pictureNameOf)
}

/** Whether the small copy and a larger file are here, as they come from the server. */
export async function isDownloaded(picture: Named, watermarked: boolean, userId: number | null): Promise<boolean> {
  const path = getPictureFilePath(picture, 400, watermarked, userId)
  return (await fileSystem.exists(path)) && hasLargeFile(picture, watermarked, userId)
}

export async function hasLargeFile(picture: Named, watermarked: boolean, userId: number | null): Promise<boolean> {
  const isHere = (size: PictureSize) => fileSystem.exists(getPictureFilePath(picture, size, watermarked, userId))
  return (await isHere(800)) || (await isHere('FULL'))
}

/** Names of the small watermarked copies that are here together with a larger one. */
export async function getPictureFileNamesForUserId(userId: number): Promise<string[]> {
  const names = new Set((await fileSystem.list(PICTURES_FILE_PATH)).filter((name) => name.includes(`-u${userId}.`)))
  const small = prefixOf(400)
  return [...names].filter((name) => {
    const fullSize = name.slice(small.length)
    return name.startsWith(small) && (names.has(fullSize) || names.has(`${prefixOf(800)}${fullSize}`))
  })
}

/** Stores a photo of this device with its copies and gives its new file name. */
export async function savePictureToApp(image: SourceImage, keepFullSize: boolean): Promise<string> {
  const extension = await images.getExtension(image)
  const isKept = /^(png|jpe?g)$/i.test(extension ?? '')
  const fileName = `${randomUUID()}.${isKept ? extension : 'jpg'}`
  try {
    if (keepFullSize && isKept) {
      await fileSystem.makeFolder(PICTURES_FILE_PATH)
      await images.copy(image, getFilePathNoWatermarking(fileName))
    } else if (keepFullSize) {
      await resizePictureAndMove(image, fileName)
    }
    const large = await resizePictureAndMove(image, fileName, 800)
    // A photo of 12 megapixels takes most of the time to read.
    await resizePictureAndMove({ uri: await fileSystem.getAddress(large) }, fileName, 400)
    return fileName
  } catch (error) {
    await unlinkPlainFiles({ file_name: fileName, api_id: null }).catch(captureUnlinkPictureError)
    throw error
  }
}

class ResizePictureError extends SentryError {
  override name = 'ResizePictureError'
}

/** Makes the file of one size from an image. Without a size the file is as large as the image. */
export async function resizePictureAndMove(image: SourceImage, fileName: string, size?: AnySize): Promise<string> {
  const path = getFilePathNoWatermarking(fileName, size)
  await moveFile(await resizePicture(image, fileName, size), path)
  return path
}

/** Gives the path of a file in the cache folder. */
export function resizePicture(image: SourceImage, fileName: string, size?: AnySize): Promise<string> {
  const format = isPng(getFileExtension(fileName)) ? 'PNG' : 'JPEG'
  return images.resize(image, format, squareOf(size)).catch((error) => {
    throw new ResizePictureError('Error resizing file', { msg: messageOf(error), size, fileName })
  })
}

/** Moves a file into the pictures folder, which a wipe deletes: photos may be taken right after it. */
export async function moveFile(from: string, to: string): Promise<void> {
  try {
    await fileSystem.makeFolder(PICTURES_FILE_PATH)
    await fileSystem.move(from, to)
  } catch (error) {
    throw new MoveFileError(messageOf(error), from, to)
  }
}

/**
 * Gives the files of a photo that waits for its upload the name that the server has given to it. What lies there under this
 * name is older, and a larger file would be sent in their place. To be called in the queue, where nobody draws on the photo.
 */
export async function movePicture(picture: Stored, newFileName: string, watermarkingEnabled: boolean): Promise<void> {
  const { api_id: pictureId, file_name } = picture
  const oldFileName = file_name ?? ''
  const moved = { 400: false, 800: false, full: false }
  const here: PictureSize[] = []
  for (const size of PICTURE_SIZES) {
    if (await fileSystem.exists(getFilePathNoWatermarking(oldFileName, size))) here.push(size)
  }
  const move = { pictureId, watermarkingEnabled, oldFileName, newFileName, existCount: here.length, moved }
  if (here.length === 0) throw new MovePictureNotFoundError('Error moving picture files: files not found', move)

  for (const size of PICTURE_SIZES.filter((each) => !here.includes(each))) {
    await fileSystem.delete(getFilePathNoWatermarking(newFileName, size)).catch(captureException)
  }
  for (const size of here) {
    try {
      await moveFile(getFilePathNoWatermarking(oldFileName, size), getFilePathNoWatermarking(newFileName, size))
      moved[size === 'FULL' ? 'full' : size] = true
    } catch (error) {
      captureException(error)
    }
  }
  const movedCount = Object.values(moved).filter(Boolean).length
  if (movedCount < here.length) throw new MovePictureError('Error moving picture files', move)
}

/** Deletes all files of the picture, those with the names of these users too. */
export async function unlinkPicture(picture: Stored, ...userIds: (number | null)[]): Promise<void> {
  await unlinkFiles(picture, [null, ...userIds])
}

/** Deletes the files without a name, for the user has the watermarked ones now. */
export async function unlinkPlainFiles(picture: Stored): Promise<void> {
  await unlinkFiles(picture, [null])
}

/**
 * Has the files of changed photos fetched again, whoever of this device they are for: without its small copy a photo
 * counts as missing. The larger file is shown until then; where there is none, the small copy stays until one arrives. A
 * photo that waits for its upload keeps what was taken here.
 */
export async function unlinkSmallCopies(pictures: readonly (Named & Pick<Picture, 'upload'>)[]): Promise<void> {
  if (pictures.length === 0) return
  const names = await fileSystem.list(PICTURES_FILE_PATH)
  const userIds = new Set(names.map((name) => Number(/-u(\d+)\.[^.]*$/.exec(name)?.[1])).filter(Boolean))
  for (const picture of pictures.filter(({ file_name }) => isPlainName(file_name))) {
    for (const userId of picture.upload ? userIds : [null, ...userIds]) {
      if (await hasLargeFile(picture, true, userId))
        await fileSystem.delete(getPictureFilePath(picture, 400, true, userId))
    }
  }
}

/** Those with the names of these users; null stands for the plain files. */
async function unlinkFiles(picture: Stored, userIds: (number | null)[]): Promise<void> {
  const failures = new Map<PictureSize, string>()
  for (const size of PICTURE_SIZES) {
    for (const userId of userIds) {
      try {
        await fileSystem.delete(getPictureFilePath(picture, size, true, userId))
      } catch (error) {
        failures.set(size, messageOf(error))
      }
    }
  }
  if (failures.size === 0) return
  throw new UnlinkPictureError([...failures.values()].join('\n'), picture.api_id, [...failures.keys()])
}

/** Deletes the files of photos that were never saved. */
export async function unLinkCachedPictures(fileNames: readonly string[]): Promise<void> {
  const failures: unknown[] = []
  for (const fileName of fileNames) {
    await unlinkPlainFiles({ file_name: fileName, api_id: null }).catch((error) => failures.push(error.extra.msg))
  }
  if (failures.length > 0) throw new UnlinkPictureError(failures.join('\n'))
}

export async function unlinkPicturesFolder(): Promise<void> {
  await fileSystem.delete(PICTURES_FILE_PATH)
}

const messageOf = (error: unknown) => String((error as Error | undefined)?.message ?? error)
