import dayjs, { type Dayjs } from 'dayjs'
import utc from 'dayjs/plugin/utc'

dayjs.extend(utc)

/** A date-time, which knows whether it is in UTC or in local time. */
export type DateTime = Dayjs

/** Texts that denote no date-time, by the invalid value made from them, so that saving a row leaves them as they were. */
const unreadable = new WeakMap<DateTime, unknown>()

/** Date-times: UTC in memory, ISO 8601 text in UTC in the database. Stored text without a zone is UTC. */
export const momentTransformer = {
  from(stored: unknown): unknown {
    if (!stored) return stored
    const value = dayjs.isDayjs(stored) ? stored.utc() : dayjs.utc(stored as string)
    if (!value.isValid()) unreadable.set(value, stored)
    return value
  },
  to(value: unknown): unknown {
    if (!dayjs.isDayjs(value)) return value
    return value.isValid() ? value.toISOString() : (unreadable.get(value) ?? null)
  },
}

const TIME = /^([01]\d|2[0-3]):[0-5]\d:[0-5]\d$/

/** Times of day: local time in memory, "HH:mm:ss" in the database. */
export const timeTransformer = {
  from(stored: unknown): unknown {
    if (!stored || dayjs.isDayjs(stored)) return stored
    return dayjs(isTime(stored) ? `${dayjs().format('YYYY-MM-DD')}T${stored}` : (stored as string))
  },
  to(value: unknown): unknown {
    if (!value || isTime(value)) return value
    return (dayjs.isDayjs(value) ? value : dayjs(value as string)).format('HH:mm:ss')
  },
}

function isTime(value: unknown): boolean {
  return typeof value === 'string' && TIME.test(value)
}
