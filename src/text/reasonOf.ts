import { isStorageFull } from '../platform/reporting/appErrors'
import i18n from './i18n'

/** What a failure tells the user: its reason when the user can do something about it, else the given text. */
export const reasonOf = (error: unknown, text: string) => (isStorageFull(error) ? i18n.t('errors.storageFull') : text)
