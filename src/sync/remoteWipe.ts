import { deleteDb } from '../localDatabase'
import { unlinkPicturesFolder } from '../repositories/pictures'
import { forgetUnanswered } from './changeSet'

/** Deletes the photos and the database: the one also when the other fails. */
export async function remoteWipe(): Promise<void> {
  forgetUnanswered()
  const results = await Promise.allSettled([unlinkPicturesFolder(), deleteDb()])
  const failure = results.find((result) => result.status === 'rejected')
  if (failure) throw failure.reason
}
