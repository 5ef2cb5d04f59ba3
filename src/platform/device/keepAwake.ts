import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake'

/** Keeps the screen on until the returned function is called. Does nothing in browsers that don't support it. */
export function keepAwake(): () => void {
  const starting = activateKeepAwakeAsync().catch(() => {})
  return () => void starting.then(() => deactivateKeepAwake()).catch(() => {})
}
