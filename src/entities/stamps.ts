import dayjs from 'dayjs'
import type { DateTime } from './columnTransformers'

/** What every change made on the device leaves on its row: the user whose change the server has still to get. */
export function changedBy(userId: number) {
  return { last_updated_user: userId, last_updated_time: dayjs.utc(), dirty: userId }
}

export function createdBy(userId: number) {
  const changed = changedBy(userId)
  return { ...changed, created_by: userId, date_created: changed.last_updated_time }
}

/**
 * For who changes what somebody with a clock ahead has written. Servers know a change by its time: so no two people get the
 * same one.
 */
export function momentAfter(former: DateTime, userId: number): DateTime {
  const next = former.add(1 + (userId % 1000), 'millisecond')
  const now = dayjs.utc()
  return next.isAfter(now) ? next : now
}
