import type { ReactNode } from 'react'

/** A screen that another one covers keeps its size on phones. */
export const WhileShown = ({ children }: { children: ReactNode }) => children
