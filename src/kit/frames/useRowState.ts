import { createContext, useContext } from 'react'

/**
 * The key of the row of a `LongList` in which something stands. The list draws another row in the place of one that has left,
 * with all that its components remember: what mustn't pass to the next one takes this as its `key`.
 */
export const RowKey = createContext('')
export const useRowKey = () => useContext(RowKey)

type States = Readonly<Record<string, unknown>>

/** What the rows of a list remember, and how it is changed. */
export const RowStates = createContext<[States, (change: (former: States) => States) => void]>([{}, () => {}])

/** The state of a row in a `LongList`, also after the row was taken out and drawn anew. */
export function useRowState<State>(initial: State) {
  const key = useRowKey()
  const [states, change] = useContext(RowStates)
  const state = key in states ? (states[key] as State) : initial
  return [state, (next: State) => change((former) => ({ ...former, [key]: next }))] as const
}
