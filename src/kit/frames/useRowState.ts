import { createContext, useContext } from 'react'

type States = Readonly<Record<string, unknown>>

/** What the rows of a list remember, and how it is changed. */
export const RowStates = createContext<[States, (change: (former: States) => States) => void]>([{}, () => {}])

/** The state of a row in a `LongList`, also after the row was taken out and drawn anew. The key is that of the row. */
export function useRowState<State>(key: string | number, initial: State) {
  const [states, change] = useContext(RowStates)
  const state = key in states ? (states[key] as State) : initial
  return [state, (next: State) => change((former) => ({ ...former, [key]: next }))] as const
}
