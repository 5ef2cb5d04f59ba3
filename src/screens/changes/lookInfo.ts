import type { LookKind } from '../../cards/looks/lookScreens'
import { textFields, ZelTextArea } from '../../kit'

/** What is noted on a hair or makeup look, how it is shown and how it is saved. Costume changes have nothing like it. */
export function infoOf(kind: LookKind) {
  const { fields, ...info } = kind.info!
  return { ...info, orderedFields: textFields(fields, ZelTextArea) }
}
