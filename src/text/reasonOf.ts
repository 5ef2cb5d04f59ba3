import { isStorageFull } from '../platform/reporting/appErrors'
import i18n from './i18n'

/** Returns the message for an error: "The storage of this device is full …" if that is the reason, else `text`. */
export const reasonOf = (error: unknown, text: string) => (isStorageFull(error) ? i18n.t('errors.storageFull') : text)
