import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake'

/** Keeps the screen on until the function that it gives is called. Some browsers can't. */
export function keepAwake(): () => void {
  const starting = activateKeepAwakeAsync().catch(() => {})
  return () => void starting.then(() => deactivateKeepAwake()).catch(() => {})
}
