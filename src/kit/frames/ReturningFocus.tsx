import type { ReactNode } from 'react'

/** Phones keep the place of a screen reader by themselves. */
export const ReturningFocus = ({ children }: { children: ReactNode }) => children
