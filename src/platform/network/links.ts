import { Linking } from 'react-native'

export const links = {
  /** Opens a web address, "tel:" or "mailto:" where the device can; else nothing happens. */
  open(url: string) {
    // Asked before, Android would say no to all but web addresses.
    Linking.openURL(url).catch(() => {})
  },
}
