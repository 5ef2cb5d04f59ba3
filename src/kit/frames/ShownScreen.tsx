import type { ReactNode } from 'react'

interface ShownScreenProps {
  isForm: boolean
  children: ReactNode
}

/** What a screen needs in a page. Phones do it by themselves. */
export const ShownScreen = ({ children }: ShownScreenProps) => children
