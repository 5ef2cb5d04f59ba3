import { lockAsync, OrientationLock, unlockAsync } from 'expo-screen-orientation'

/**
 * Locks the screen in portrait until the returned function is called. Does nothing in browsers that don't support it.
 */
export function keepPortrait(): () => void {
  const locking = lockAsync(OrientationLock.PORTRAIT_UP).catch(() => {})
  return () => void locking.then(unlockAsync).catch(() => {})
}
