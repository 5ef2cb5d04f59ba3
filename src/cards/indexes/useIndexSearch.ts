import { useState } from 'react'
import { useReading } from '../../store/useReading'
import { useSearchCache } from '../../store/useSearchCache'

export type IndexSearch<Answer = unknown> = ReturnType<typeof useIndexSearch<Answer>>

/**
 * What an index shows: each letter in its search box counts. `find` is given the text, which is empty at first and then
 * asks for everything. The inputs are plain values on which the answer depends besides.
 */
export function useIndexSearch<Answer>(find: (query: string) => Promise<Answer>, inputs: readonly unknown[] = []) {
  const [query, search] = useState('')
  const answers = useSearchCache<Answer>()
  const question = [query, ...inputs]
  const { latest, hasFailed, readAgain } = useReading(
    async () => ({ query, found: await answers(question, () => find(query)) }),
    question,
  )
  return {
    /** What stands in the search box. */
    query,
    search,
    /** The last answer, until the next one is here: undefined at first. */
    found: latest?.found,
    /** What it answers, to be shown in bold. */
    foundQuery: latest?.query ?? '',
    hasFailed,
    readAgain,
  }
}
