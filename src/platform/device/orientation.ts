import { lockAsync, OrientationLock, unlockAsync } from 'expo-screen-orientation'

/** Keeps the screen upright until the function that it gives is called. Most browsers can't. */
export function keepPortrait(): () => void {
  const locking = lockAsync(OrientationLock.PORTRAIT_UP).catch(() => {})
  return () => void locking.then(unlockAsync).catch(() => {})
}
