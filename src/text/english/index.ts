import { dialogs } from './dialogs'
import { forms } from './forms'
import { screenTexts } from './screens'
import { words } from './words'

/** Every text by its key, such as `actions.save`. */
export const english = { ...screenTexts, ...forms, ...dialogs, ...words }
