const PRESS = 'hardwareBackPress'

/** No browser has the key. Tests send its event. */
export function onBackKey(press: () => void): () => void {
  window.addEventListener(PRESS, press)
  return () => window.removeEventListener(PRESS, press)
}
