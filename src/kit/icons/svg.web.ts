import type * as phones from './svg'

/** The browser's own elements. Long lists have an icon in each row, and the library's take several times as long to draw. */
export const Svg = 'svg' as unknown as typeof phones.Svg
export const Path = 'path' as unknown as typeof phones.Path
