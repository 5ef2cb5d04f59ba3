import { useIsFocused } from '@react-navigation/native'
import isEqual from 'fast-deep-equal/es6'
import { createContext, useContext, useEffect, useEffectEvent, useState } from 'react'
import { onDatabaseChange } from '../database'
import { captureException } from '../platform/reporting/errorReporting'
import { useSelectedEpisodicId, useUserId } from './accessors'

/** Nothing there is null, whatever the database calls it. */
type Answer<T> = undefined extends T ? NonNullable<T> | null : T

interface Reading<T> {
  /** What is stored, for the present inputs. Undefined until it has been read. */
  answer: Answer<T> | undefined
  /** The same, but that to the former inputs stays until the new one is here. Lists show it, so they don't flicker. */
  latest: Answer<T> | undefined
  /** The last reading for the present inputs has failed. An answer from before stays. */
  hasFailed: boolean
  readAgain: () => void
  addPage: () => void
}

/** False in a page of a view while another one is shown. */
export const IsPageShown = createContext(true)

/**
 * The way in which screens read. While the screen can be seen, the answer is what is stored: it is read again when rows
 * have changed, and an equal one draws nothing anew. The inputs are plain values; the user and the show always count
 * among them. `read` is given the number of pages that are wanted, all of them in one answer.
 */
export function useReading<T>(read: (pages: number) => Promise<T>, inputs: readonly unknown[] = []): Reading<T> {
  const question = JSON.stringify([useUserId(), useSelectedEpisodicId(), ...inputs])
  const [result, setResult] = useState<{ question: string; answer: Answer<T> }>()
  const [failed, setFailed] = useState<string>()
  const [wish, setWish] = useState({ question, pages: 1 })
  const pages = wish.question === question ? wish.pages : 1
  const isFocused = useIsFocused()
  const isShown = useContext(IsPageShown) && isFocused
  const ask = useEffectEvent(async () => ({ question, answer: ((await read(pages)) ?? null) as Answer<T> }))

  useEffect(() => {
    if (!isShown) return
    let isWanted = true
    let isReported = false

    async function readNow() {
      if (!isWanted) return
      // With a choice like `??` in it, the compiler would leave this hook out, and all screens be drawn anew each time.
      try {
        const next = await ask()
        if (!isWanted) return
        setResult((former) => (isEqual(former, next) ? former : next))
        setFailed(undefined)
      } catch (error) {
        if (!isReported) captureException(error)
        isReported = true
        if (isWanted) setFailed(question)
      }
    }

    const first = readNow()
    const stop = onDatabaseChange(atMostOnceASecond(() => first.then(readNow)))
    return () => {
      isWanted = false
      stop()
    }
  }, [isShown, question, wish])

  return {
    answer: result?.question === question ? result.answer : undefined,
    latest: result?.answer,
    hasFailed: failed === question,
    readAgain: () => setWish({ question, pages }),
    addPage: () => setWish({ question, pages: pages + 1 }),
  }
}

/** Gives a function that does the work at once, then at most once a second, the last call included. */
function atMostOnceASecond(work: () => Promise<void>) {
  let isDue = false
  let isBusy = false
  return async () => {
    isDue = true
    if (isBusy) return
    isBusy = true
    while (isDue) {
      isDue = false
      await Promise.all([work(), new Promise((resolve) => setTimeout(resolve, 1000))])
    }
    isBusy = false
  }
}
