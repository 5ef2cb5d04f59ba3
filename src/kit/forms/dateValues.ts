import dayjs from 'dayjs'
import { type DateTime, momentTransformer, timeTransformer } from '../../entities/columnTransformers'
import { deviceLocale } from '../../platform/device/deviceLocale'

export type PickerMode = 'date' | 'time'

/** The value to store for what was picked in local time: a day is noon in UTC, so it is the same day everywhere. */
export function convertSelectedDateTime(picked: Date, mode: PickerMode): DateTime {
  if (mode === 'time') return dayjs(picked)
  return dayjs.utc(Date.UTC(picked.getFullYear(), picked.getMonth(), picked.getDate(), 12))
}

export function readDateTime(value: unknown, mode: PickerMode): DateTime | null {
  const read = (mode === 'date' ? momentTransformer : timeTransformer).from(value) as DateTime | null
  return read || null
}

/** Where the picker starts, in local time. */
export function startOfPicker(value: DateTime | null, mode: PickerMode): Date {
  if (!value?.isValid()) return new Date()
  return mode === 'time' ? value.toDate() : new Date(value.year(), value.month(), value.date())
}

/** "03/04/2021" in the user's format, or "2:30 PM" as the device writes it. */
export function showDateTime(value: DateTime, mode: PickerMode, dateFormat: string): string {
  if (mode === 'date' || !value.isValid()) return value.format(dateFormat)
  const time = value
    .toDate()
    .toLocaleTimeString(deviceLocale().replace('_', '-') || 'en', { hour: 'numeric', minute: '2-digit' })
  return time.replace('\u202f', ' ')
}
