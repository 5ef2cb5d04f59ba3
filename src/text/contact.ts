import { getSetting } from '../platform/buildSettings'

/** Where users get help. The values are examples until a build sets its own. */
export const contact = {
  supportPhone: getSetting('SUPPORT_PHONE'),
  supportMail: getSetting('SUPPORT_MAIL'),
  /** host names, as shown to the user */
  supportSite: getSetting('SUPPORT_SITE'),
  productSite: getSetting('PRODUCT_SITE'),
  /** addresses */
  helpCenter: getSetting('HELP_CENTER_URL'),
  missingPhotosArticle: getSetting('MISSING_PHOTOS_URL'),
}
