import { Linking } from 'react-native'

export const links = {
  /** Opens a web address, "tel:" or "mailto:" where the device can; else nothing happens. */
  open(url: string) {
    Linking.canOpenURL(url).then(
      (isPossible) => isPossible && Linking.openURL(url),
      () => {},
    )
  },
}
