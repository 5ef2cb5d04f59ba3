import { createNavigationContainerRef } from '@react-navigation/native'

/** The navigation object for code outside of the screens, where `useNavigation` doesn't work. */
export const navigation = createNavigationContainerRef()
