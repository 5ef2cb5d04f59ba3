import { createContext, useContext } from 'react'

/** True inside a form that its user may only read. */
export const ReadOnly = createContext(false)

export const useIsReadOnly = () => useContext(ReadOnly)
