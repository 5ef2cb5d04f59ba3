import dayjs from 'dayjs'

/** What every change made on the device leaves on its row: the user whose change the server has still to get. */
export function changedBy(userId: number) {
  return { last_updated_user: userId, last_updated_time: dayjs.utc(), dirty: userId }
}

export function createdBy(userId: number) {
  const changed = changedBy(userId)
  return { ...changed, created_by: userId, date_created: changed.last_updated_time }
}
