import { GRAY_DARK } from '../../text/colours'
import { drawings } from './drawings'
import type * as phones from './Icon'

/** Long lists have one in each row, and the library's components take several times as long to draw. */
export const Icon: typeof phones.Icon = ({ name, size = 24, color = GRAY_DARK, strokeWidth = 2 }) => (
  <svg width={size} height={size} viewBox="0 0 24 24" fill="none" aria-hidden>
    <path d={drawings[name]} stroke={color} strokeWidth={strokeWidth} strokeLinecap="round" strokeLinejoin="round" />
  </svg>
)
