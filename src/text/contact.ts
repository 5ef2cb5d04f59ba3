/** Where users get help. The values are examples until a build sets its own. */
export const contact = {
  supportPhone: '555-555-0100',
  supportMail: 'support@example.com',
  /** host names, as shown to the user */
  supportSite: 'support.example.com',
  productSite: 'www.example.com',
}
