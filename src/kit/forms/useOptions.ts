import { useEffect, useEffectEvent, useState } from 'react'
import { captureException } from '../../platform/reporting/errorReporting'
import { toPlainText } from '../../text/plainText'

interface OptionSource<Option> {
  options: Option[]
  /** Finds the options for a text. Without it, those whose label holds the text are shown. */
  onSearch?: (query: string) => Promise<Option[]>
  labelOf: (option: Option) => string
}

/**
 * The text in the search box, and the options for it. Until `onSearch` has answered, the former ones stay. Blanks around the
 * text don't count: phone keyboards add one behind a word.
 */
export function useOptions<Option>({ options, onSearch, labelOf }: OptionSource<Option>) {
  const [typed, setTyped] = useState('')
  const query = typed.trim()
  const [answer, setAnswer] = useState<{ query: string; found: Option[] }>()
  const search = useEffectEvent((text: string) => onSearch!(text))
  const asks = Boolean(onSearch && query)

  useEffect(() => {
    if (!asks) return
    let current = true
    search(query).then((found) => {
      if (current) setAnswer({ query, found })
    }, captureException)
    return () => {
      current = false
    }
  }, [asks, query, options])

  function changeQuery(text: string) {
    setTyped(text)
    if (!text) setAnswer(undefined)
  }

  const found = asks
    ? (answer?.found ?? options)
    : options.filter((option) => plain(labelOf(option)).includes(plain(query)))
  return { typed, query, changeQuery, found, isComplete: !asks || answer?.query === query }
}

/** "zoe's" finds Zoë’s. */
const plain = (text: string) => toPlainText(text).trim().toLowerCase()
