import { useIsFocused } from '@react-navigation/native'
import { useEffect, useEffectEvent, useState } from 'react'
import { captureException } from '../platform/reporting/errorReporting'
import { useSelectedEpisodicId, useUserId } from './accessors'

/**
 * Reads for a screen: when it gains the focus and when the inputs change, which are plain values. What is shown stays
 * until the new answer is here. An answer is dropped when the inputs, the show or the user have changed since.
 */
export function useReading<T>(read: () => Promise<T>, inputs: readonly unknown[], initial: T): T {
  const [answer, setAnswer] = useState(initial)
  const isFocused = useIsFocused()
  const question = JSON.stringify([useUserId(), useSelectedEpisodicId(), ...inputs])
  const ask = useEffectEvent(read)

  useEffect(() => {
    if (!isFocused) return
    let isWanted = true
    ask().then((next) => {
      if (isWanted) setAnswer(next)
    }, captureException)
    return () => {
      isWanted = false
    }
  }, [isFocused, question])
  return answer
}
