import { isNetworkError, isStorageFull, type SentryError } from '../../platform/reporting/appErrors'
import { captureException } from '../../platform/reporting/errorReporting'
import type { Picture } from '../../entities/pictures'
import { getPicture, pictures, unlinkSmallCopies } from '../../repositories/pictures'
import { chunkArray } from '../../repositories/sql/chunkArray'
import { callServer, refreshTokens } from '../user'
import { getPicturesToDownload, getPicturesToUpload } from './pictureQueries'
import { downloadPictureToFile, uploadPicture } from '../server'
import type { EpisodicRun } from '../syncEpisodic'
import {
  getPhotoSyncFullSizeEnabled,
  getPicturesToDownloadCountComplete,
  getPicturesToUploadCountComplete,
  setAutoSyncFailureCount,
} from '../syncState'

const DOWNLOADS_AT_ONCE = 10
/** So many automatic runs with failed uploads stay silent before the user is told. */
const SILENT_FAILURES = 5
/** A photo's failed downloads are reported once, when there have been so many. */
const REPORTED_ATTEMPT = 5

const isCancelled = ({ getState }: EpisodicRun) => getState().episodicSync.cancelSyncPictures

const isRefused = (error: unknown) => (error as Error).name === 'AuthTokenError'

/** No new token was to be had: no other photo will do better. What is refused with a new one too fails alone. */
const isSignedOut = (error: unknown, accessToken: string, { getState }: EpisodicRun) =>
  isRefused(error) && getState().tokens.accessToken === accessToken

/** Photos that the server has got, while the storage was too full to mark them. A drawing changes the time. */
const unmarked = new Set<string>()
const keyOf = ({ id, last_updated_time }: Picture) => `${id} ${last_updated_time?.valueOf()}`

/** Sends the files of the user's photos, one by one. A photo that fails waits for the next run. */
export async function uploadPictures(run: EpisodicRun): Promise<void> {
  const { userId, watermarked, dispatch } = run
  const waiting = await getPicturesToUpload(userId)
  let left = waiting.length
  let failures = 0
  let fullStorage: unknown
  dispatch(getPicturesToUploadCountComplete(left))
  // Once a photo is sent, watermarked copies from before a drawing must not pass for the new ones.
  await unlinkSmallCopies(waiting)
  for (const picture of waiting) {
    // The server takes a file after its row: photos taken or changed during this run go up with the next one.
    if (picture.dirty === userId) continue
    if (isCancelled(run)) break
    const accessToken = await dispatch(refreshTokens())
    try {
      if (!unmarked.has(keyOf(picture))) {
        await dispatch(callServer(accessToken, (token) => uploadPicture(token, picture, userId)))
        unmarked.add(keyOf(picture))
      }
      await pictures.markUploaded(picture, watermarked)
      unmarked.delete(keyOf(picture))
      left--
    } catch (error) {
      if (run.isOver()) return
      if (isSignedOut(error, accessToken, run)) throw error
      // It hasn't failed: what was typed goes first.
      if ((error as Error).name === 'GivenUpError') continue
      if (isStorageFull(error)) {
        fullStorage = error
        continue
      }
      // The user may have deleted the photo, or given it another image, while it waited for its turn.
      if ((await getPicture(picture.id))?.file_name !== picture.file_name) continue
      failures++
      await pictures.markUploadAttempt(picture)
      if (!isNetworkError(error)) captureException(error)
      continue
    }
    dispatch(getPicturesToUploadCountComplete(left))
  }
  if (failures > 0) tellOfFailures(run, failures)
  if (fullStorage) throw fullStorage
}

function tellOfFailures({ auto, getState, dispatch, commands }: EpisodicRun, failures: number) {
  const silent = getState().episodicSync.autoSyncFailureCount
  if (auto && silent < SILENT_FAILURES) {
    dispatch(setAutoSyncFailureCount(silent + 1))
    return
  }
  commands.openPhotoSyncErrorModal(failures)
  if (auto) dispatch(setAutoSyncFailureCount(0))
}

/** Others' photos find no room. To fetch and drop them every three minutes, and tell so, would help nobody. */
let waitsForRoom = false

/**
 * Fetches the files of the photos that others have taken. A photo that fails is tried again in the next run; after one that
 * has found no room, in the next that the user starts.
 */
export async function downloadPictures(run: EpisodicRun): Promise<void> {
  if (isCancelled(run) || (run.auto && waitsForRoom)) return
  waitsForRoom = false
  const { episodic, userId, watermarked, dispatch } = run
  const missing = await getPicturesToDownload({ episodicId: episodic.api_id, watermarked, userId })
  let left = missing.length
  dispatch(getPicturesToDownloadCountComplete(left))
  for (const batch of chunkArray(missing, DOWNLOADS_AT_ONCE)) {
    if (isCancelled(run)) return
    const accessToken = await dispatch(refreshTokens())
    const succeeded = await Promise.all(batch.map((picture) => download(run, accessToken, picture)))
    left -= succeeded.filter(Boolean).length
    dispatch(getPicturesToDownloadCountComplete(left))
  }
}

async function download(run: EpisodicRun, accessToken: string, picture: Picture): Promise<boolean> {
  const { userId, watermarked, dispatch } = run
  if (isCancelled(run)) return false
  const large = getPhotoSyncFullSizeEnabled(run.getState()) ? 'FULL' : 800
  try {
    // The small copy comes last: where photos are watermarked, it alone tells that the larger file is not an old one.
    for (const size of [large, 400] as const) {
      if (run.isOver()) return false
      await dispatch(
        callServer(accessToken, (token) => downloadPictureToFile(token, picture, size, watermarked, userId)),
      )
    }
    await pictures.markDownloaded(picture, watermarked, userId)
    return true
  } catch (error) {
    const isFull = isStorageFull(error)
    if (isFull) waitsForRoom = true
    // No other photo will do better either.
    if (isFull || isSignedOut(error, accessToken, run)) throw error
    if (!run.isOver()) await countFailure(error, picture).catch(captureException)
    return false
  }
}

async function countFailure(error: unknown, picture: Picture) {
  if (isNetworkError(error)) return
  const refusedByServer = isRefused(error) || (error as SentryError).extra?.pictureId !== undefined
  if (!refusedByServer || picture.download_attempts === REPORTED_ATTEMPT - 1) captureException(error)
  if (refusedByServer) await pictures.markDownloadAttempt(picture)
}
