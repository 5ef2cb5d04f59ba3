import type * as phones from './system'

export const isIos: typeof phones.isIos = false
