import { links } from '../../platform/network/links'
import { isIos } from '../../platform/device/system'
import { contact } from '../../text/contact'

/** Opens a web address, "tel:" or "mailto:" where the device can. */
export const openUrl = links.open

export function goToAppStore() {
  links.open(isIos ? contact.appStorePage : contact.playStorePage)
}
