import { photoLibrary } from '../../platform/device/photoLibrary'
import { captureException } from '../../platform/reporting/errorReporting'
import type { Picture } from '../../entities/pictures'
import { findLargeFile, getNewPhotosPath, getPicture } from '../../repositories/pictures'
import type { Acknowledgement } from '../upload/serverIds'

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
      const file = picture && (await findLargeFile(picture))
      if (file) {
        await photoLibrary.saveFile(file.path, getNewPhotosPath(userId))
        returned.push(picture)
      }
      taken.push(answer)
    } catch (error) {
      captureException(error)
    }
  }
  return { returned, taken }
}
