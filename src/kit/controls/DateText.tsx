import type { TextProps } from 'react-native'
import type { DateTime } from '../../entities/columnTransformers'
import { useDateFormat } from '../../store/accessors'
import { readDateTime, showDateTime } from '../forms/dateValues'
import { ZelText } from './text'

interface DateTextProps extends TextProps {
  date: DateTime | null | undefined
  /** In the device's time zone, else in the date's own. */
  local?: boolean
  showTime?: boolean
}

/** A date as the user likes to read it. */
export function DateText({ date, local = true, showTime = false, ...props }: DateTextProps) {
  const format = useDateFormat()
  if (!date?.isValid()) return null
  return <ZelText {...props}>{(local ? date.local() : date).format(showTime ? `${format} h:mm:ss a` : format)}</ZelText>
}

/** A stored time of day, "14:30:00", as the device writes it: 2:30 PM. */
export function TimeText({ time, ...props }: TextProps & { time: string | null }) {
  const value = readDateTime(time, 'time')
  return value && <ZelText {...props}>{showDateTime(value, 'time', '')}</ZelText>
}
