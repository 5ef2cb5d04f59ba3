import type { ReactNode } from 'react'

/** Returns the children of a text unchanged. In the browser each string gets an element of its own: see `apart.web.ts`. */
export const apart = (children: ReactNode) => children
