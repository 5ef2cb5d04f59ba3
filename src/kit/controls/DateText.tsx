import type { TextProps } from 'react-native'
import type { DateTime } from '../../entities/columnTransformers'
import { useDateFormat } from '../../store/accessors'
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
