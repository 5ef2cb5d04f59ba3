import { Platform } from 'react-native'

export const isIos = Platform.OS === 'ios'
