import { dialogs } from './dialogs'
import { forms } from './forms'
import { namedScreens, screens } from './screens'
import { words } from './words'

/** Every text by its key, such as `actions.save`. */
export const english = { screens, ...namedScreens, ...forms, ...dialogs, ...words }
