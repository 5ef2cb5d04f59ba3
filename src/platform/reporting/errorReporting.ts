import { errorService } from './errorService'
import { isSentryError, isUnlinkPictureError } from './appErrors'

type Extras = Record<string, unknown>

/** Every failure that nobody expects ends here. Extra data are ids, counts and lengths: never notes, names or rows. */
export function captureException(error: unknown, extraData?: Extras) {
  errorService.report({ error }, extrasOf(error, extraData))
}

function extrasOf(error: unknown, extraData?: Extras): Extras {
  const own = isSentryError(error) ? error.extra : undefined
  if (!own) return extraData ?? {}
  return extraData ? { ...own, extraData } : own
}

export function captureMessage(message: string, extras: Extras = {}) {
  errorService.report(message, extras)
}

/** That only the full-size file of a picture could not be deleted is not worth a report. */
export function captureUnlinkPictureError(error: unknown) {
  if (!isUnlinkPictureError(error) || !error.onlyFullSize()) captureException(error)
}

/** Clears the user with null. */
export const setUserContext = errorService.setUser

export const routingInstrumentation = { registerNavigationContainer: errorService.watchNavigation }
