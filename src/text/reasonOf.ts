import { isStorageFull } from '../platform/reporting/appErrors'
import { t } from './i18n'

/** Returns the message for an error: "The storage of this device is full …" if that is the reason, else `text`. */
export const reasonOf = (error: unknown, text: string) => (isStorageFull(error) ? t('errors.storageFull') : text)
