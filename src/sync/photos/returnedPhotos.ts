import { photoLibrary } from '../../platform/device/photoLibrary'
import { captureException } from '../../platform/reporting/errorReporting'
import type { Picture } from '../../entities/pictures'
import { keyValueStorage } from '../../platform/storage/keyValueStorage'
import type { SqlRow } from '../../platform/storage/sqliteTypes'
import { findLargeFile, getNewPhotosPath, getPicture } from '../../repositories/pictures'
import type { Acknowledgement } from '../upload/serverIds'

/** Puts a photo among those that the camera offers. Without a file it gives false. */
async function putBack(picture: Pick<Picture, 'file_name'>, userId: number): Promise<boolean> {
  const file = await findLargeFile(picture)
  if (file) await photoLibrary.saveFile(file.path, getNewPhotosPath(userId))
  return Boolean(file)
}

/**
 * Puts new photos that the server refuses back among those that the camera offers: their rows go. One that can't be put
 * there keeps its row and is sent again, so its answer is left out.
 */
export async function returnRefusedPhotos(answers: readonly Acknowledgement[], userId: number) {
  const returned: Picture[] = []
  const taken: Acknowledgement[] = []
  for (const answer of answers) {
    const picture = answer.delete && !answer.api_id && answer.id ? await getPicture(answer.id) : null
    try {
      // One that the server has known keeps its row and files.
      if (picture && !picture.api_id && (await putBack(picture, userId))) returned.push(picture)
      taken.push(answer)
    } catch (error) {
      captureException(error)
    }
  }
  return { returned, taken }
}

export const WAITING_PHOTOS = 'SELECT file_name, last_updated_user FROM pictures WHERE upload = 1'

/** Under this name a start finds what the one before it has left. */
const ENTRY = 'waitingPhotos'
const readKept = async (): Promise<SqlRow[]> => JSON.parse((await keyValueStorage.get(ENTRY)) ?? '[]')
const keep = (rows: readonly SqlRow[]) => keyValueStorage.set(ENTRY, JSON.stringify(rows))

/** Photos that the server never got, when their rows are about to be lost with the database. */
export async function keepWaitingPhotos(rows: readonly SqlRow[]) {
  const kept = [...(await readKept()), ...rows]
  await keep([...new Map(kept.map((row) => [row.file_name, row])).values()])
}

/** Puts them back too. One that can't be put there waits for the next start. */
export async function returnWaitingPhotos() {
  let kept = await readKept()
  for (const row of kept) {
    try {
      await putBack({ file_name: String(row.file_name) }, Number(row.last_updated_user))
      kept = kept.filter((other) => other !== row)
      await keep(kept)
    } catch (error) {
      captureException(error)
    }
  }
}
