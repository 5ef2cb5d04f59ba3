import { createNavigationContainerRef } from '@react-navigation/native'

/** For what stands beside the screens. */
export const navigation = createNavigationContainerRef()
