import { Children, createElement } from 'react'
import type * as phones from './apart'

const isText = (child: unknown) => typeof child === 'string' || typeof child === 'number'

/**
 * Puts each text into an element of its own, unless it is the only child. Otherwise the page breaks when the browser translates
 * it: the browser replaces text nodes, but React goes on writing into the old ones, and throws when it removes them.
 */
export const apart: typeof phones.apart = (children) =>
  Array.isArray(children)
    ? Children.map(children, (child) => (isText(child) ? createElement('span', null, child) : child))
    : children
