/** Where users get help. The values are examples until a build sets its own. */
export const contact = {
  supportPhone: '555-555-0100',
  supportMail: 'support@example.com',
  /** host names, as shown to the user */
  supportSite: 'support.example.com',
  productSite: 'www.example.com',
  /** addresses */
  missingPhotosArticle: 'https://support.example.com/missing-photos#cloud-icon',
  appStorePage: 'https://apps.apple.com/app/marlowen',
  playStorePage: 'https://play.google.com/store/apps/details?id=com.example.marlowen',
}
