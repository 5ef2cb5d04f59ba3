import type { LookKind } from '../../cards/looks/lookScreens'
import { textFields, ZelTextArea } from '../../kit'

/**
 * Returns the additional fields of a hair or makeup look, and the route, the texts and the `save` function of the form
 * that edits them. Costume changes have no such fields.
 */
export function infoOf(kind: LookKind) {
  const { fields, ...info } = kind.info!
  return { ...info, orderedFields: textFields(fields, ZelTextArea) }
}
