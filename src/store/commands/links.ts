import { links } from '../../platform/network/links'

/** Opens a web address, "tel:" or "mailto:" where the device can. */
export const openUrl = links.open
