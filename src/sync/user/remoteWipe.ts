import { deleteDb, setDbAside } from '../../database'
import { forgetTexts, leaveTexts } from '../../repositories/notes'
import { unlinkPicturesFolder } from '../../repositories/pictures'
import { keepWaitingPhotos, WAITING_PHOTOS } from '../photos/returnedPhotos'
import { logOutAtOnce } from './authCommands'
import type { AuthCommand } from './authState'

/** Deletes the photos, the database and what waits to be stored in it: each also when another fails. */
export async function remoteWipe(): Promise<void> {
  const results = await Promise.allSettled([unlinkPicturesFolder(), deleteDb()])
  await forgetTexts()
  const failure = results.find((result) => result.status === 'rejected')
  if (failure) throw failure.reason
}

/**
 * Begins with an empty database. The files of photos stay, and the next opening puts those that weren't sent back into the
 * camera.
 */
export const leaveDamagedDatabase = (): AuthCommand<void> => async (dispatch, getState) => {
  // First, for it ends a sync that would go on with the new one.
  await logOutAtOnce()(dispatch, getState)
  // The new one has nothing yet on which they could be.
  leaveTexts()
  await setDbAside(WAITING_PHOTOS, keepWaitingPhotos)
}
