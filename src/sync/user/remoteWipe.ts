import { deleteDb } from '../../database'
import { unlinkPicturesFolder } from '../../repositories/pictures'
import { forgetUnanswered } from '../upload/changeSet'

/** Deletes the photos and the database: the one also when the other fails. */
export async function remoteWipe(): Promise<void> {
  const results = await Promise.allSettled([unlinkPicturesFolder(), deleteDb()])
  // Only now: a sync may have read its change set until the end.
  forgetUnanswered()
  const failure = results.find((result) => result.status === 'rejected')
  if (failure) throw failure.reason
}
