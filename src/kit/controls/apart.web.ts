import { Children, createElement } from 'react'
import type * as phones from './apart'

const isText = (child: unknown) => typeof child === 'string' || typeof child === 'number'

/**
 * Puts each text into an element of its own, unless it is the only child. Otherwise the application would crash after
 * the browser has translated the page: the browser replaces the text nodes, and React throws when it removes the old
 * ones.
 */
export const apart: typeof phones.apart = (children) =>
  Array.isArray(children)
    ? Children.map(children, (child) => (isText(child) ? createElement('span', null, child) : child))
    : children
