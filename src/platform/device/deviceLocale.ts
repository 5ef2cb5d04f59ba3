import { getLocales } from 'expo-localization'
import { Platform, Settings } from 'react-native'

/** Such as "en_US" or "en-US"; empty when the device reports none. */
export function deviceLocale(): string {
  return (Platform.OS === 'ios' && Settings.get('AppleLocale')) || getLocales()[0].languageTag
}
