import type { ReactNode } from 'react'

/** What a text is made of. In the page each part gets an element. */
export const apart = (children: ReactNode) => children
