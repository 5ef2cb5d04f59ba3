import { getLocales } from 'expo-localization'
import { Platform, Settings } from 'react-native'

/** Such as "en_US", "en_US@rg=gbzzzz" or "en-US"; empty when the device reports none. */
export function deviceLocale(): string {
  return (Platform.OS === 'ios' && Settings.get('AppleLocale')) || languageTag()
}

/** Such as "en-US", for the functions of the language itself. */
export const languageTag = (): string => getLocales()[0].languageTag
