import { BackHandler } from 'react-native'

/** Takes the presses of the device's back key, until the function that it gives is called. */
export function onBackKey(press: () => void): () => void {
  const key = BackHandler.addEventListener('hardwareBackPress', () => {
    press()
    return true
  })
  return () => key.remove()
}
