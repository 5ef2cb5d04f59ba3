import dayjs from 'dayjs'
import { useEffect, useState } from 'react'

/** As shoot days are written: 2030-03-05. */
export const getToday = () => dayjs().format('YYYY-MM-DD')

/** What the device's clock says, also when a screen stays open over midnight. */
export function useToday(): string {
  const [today, setToday] = useState(getToday)
  useEffect(() => {
    const timer = setInterval(() => setToday(getToday()), 10_000)
    return () => clearInterval(timer)
  }, [])
  return today
}
