import { getSetting } from '../platform/buildSettings'

/** Where users get help. The values are examples until a build sets its own. */
export const contact = {
  supportPhone: getSetting('SUPPORT_PHONE'),
  supportMail: getSetting('SUPPORT_MAIL'),
  /** host names, as shown to the user */
  supportSite: getSetting('SUPPORT_SITE'),
  productSite: getSetting('PRODUCT_SITE'),
  /** addresses */
  helpCenter: 'https://support.example.com/help-center',
  missingPhotosArticle: 'https://support.example.com/missing-photos#cloud-icon',
  appStorePage: 'https://apps.apple.com/app/marlowen',
  playStorePage: 'https://play.google.com/store/apps/details?id=com.example.marlowen',
}
