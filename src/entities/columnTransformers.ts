import dayjs, { type Dayjs } from 'dayjs'
import utc from 'dayjs/plugin/utc'

dayjs.extend(utc)

/** A date-time, which knows whether it is in UTC or in local time. */
export type DateTime = Dayjs

/** Texts that denote no date-time, by the invalid value made from them. */
const unreadable = new WeakMap<DateTime, unknown>()

/** As the library's own, but without making a text of each value: that took longer than all the rest. */
const isValid = (value: DateTime) => !Number.isNaN(value.year())

function read(value: DateTime, stored: unknown): DateTime {
  if (!isValid(value)) unreadable.set(value, stored)
  return value
}

/** Saving a row leaves an unreadable text as it was. */
function write(value: DateTime, format: (value: DateTime) => string): unknown {
  return isValid(value) ? format(value) : (unreadable.get(value) ?? null)
}

/** Date-times: UTC in memory, ISO 8601 text in UTC in the database. Stored text without a zone is UTC. */
export const momentTransformer = {
  from(stored: unknown): unknown {
    if (!stored) return stored
    return read(dayjs.isDayjs(stored) ? stored.utc() : dayjs.utc(stored as string), stored)
  },
  to(value: unknown): unknown {
    return dayjs.isDayjs(value) ? write(value, (date) => date.toISOString()) : value
  },
}

const STORED = /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3}Z$/

/** A date-time in any form, as the database has it. */
export function toStoredMoment(value: unknown): unknown {
  const isStored = typeof value === 'string' && STORED.test(value)
  return isStored ? value : momentTransformer.to(momentTransformer.from(value))
}

const TIME = /^([01]\d|2[0-3]):[0-5]\d:[0-5]\d$/

/** Times of day: local time in memory, "HH:mm:ss" in the database. */
export const timeTransformer = {
  from(stored: unknown): unknown {
    if (!stored || dayjs.isDayjs(stored)) return stored
    return read(dayjs(isTime(stored) ? `${dayjs().format('YYYY-MM-DD')}T${stored}` : (stored as string)), stored)
  },
  to(value: unknown): unknown {
    if (!value || isTime(value)) return value
    return write(timeTransformer.from(value) as DateTime, (time) => time.format('HH:mm:ss'))
  },
}

function isTime(value: unknown): boolean {
  return typeof value === 'string' && TIME.test(value)
}
