import { deleteDb } from '../../database'
import { forgetTexts } from '../../repositories/notes'
import { unlinkPicturesFolder } from '../../repositories/pictures'
import { forgetUnanswered } from '../upload/changeSet'

/** Deletes the photos, the database and what waits to be stored in it: each also when another fails. */
export async function remoteWipe(): Promise<void> {
  const results = await Promise.allSettled([unlinkPicturesFolder(), deleteDb()])
  // Only now: a sync may have read its change set until the end.
  forgetUnanswered()
  await forgetTexts()
  const failure = results.find((result) => result.status === 'rejected')
  if (failure) throw failure.reason
}
