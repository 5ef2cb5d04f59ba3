import type { NavigationContainerRef } from '@react-navigation/native'
import { BackHandler } from 'react-native'

/** Takes the presses of the device's back key, until the function that it gives is called. */
export function onBackKey(press: () => void): () => void {
  const key = BackHandler.addEventListener('hardwareBackPress', () => {
    press()
    return true
  })
  return () => key.remove()
}

type Screens = Pick<NavigationContainerRef<object>, 'canGoBack' | 'getRootState' | 'goBack'>

/** All other presses lead back through the screens. On phones the navigation does so by itself. */
export const followBackKey = (_screens: Screens) => {}
