import { useEffect, useState } from 'react'
import { onDatabaseChange } from '../database'
import { useSelectedEpisodicId } from './accessors'

/** Gives what was answered before to the same question, until something is stored. Failures are forgotten. */
export function useSearchCache<Answer>() {
  const episodicId = useSelectedEpisodicId()
  const [answers] = useState(() => new Map<string, Promise<Answer>>())
  useEffect(() => onDatabaseChange(() => answers.clear()), [answers])

  return async (question: unknown, find: () => Promise<Answer>) => {
    const key = JSON.stringify([episodicId, question])
    const answer = answers.get(key) ?? find()
    answers.set(key, answer)
    answer.catch(() => answers.get(key) === answer && answers.delete(key))
    return answer
  }
}
