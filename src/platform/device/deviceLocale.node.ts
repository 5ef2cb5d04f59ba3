import type * as phones from './deviceLocale'

export const deviceLocale: typeof phones.deviceLocale = () => ''

export const languageTag: typeof phones.languageTag = deviceLocale
