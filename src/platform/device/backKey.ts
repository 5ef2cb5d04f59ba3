import type { NavigationContainerRef } from '@react-navigation/native'
import { BackHandler } from 'react-native'

/** Makes the Back key call `press` instead of going back, until the returned function is called. */
export function onBackKey(press: () => void): () => void {
  const key = BackHandler.addEventListener('hardwareBackPress', () => {
    press()
    return true
  })
  return () => key.remove()
}

type Screens = Pick<NavigationContainerRef<object>, 'canGoBack' | 'getRootState' | 'goBack'>

/** Makes the browser's Back button open the previous screen. On phones the navigation library does this. */
export const followBackKey = (_screens: Screens) => {}
