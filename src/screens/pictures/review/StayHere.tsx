import { useBackKey } from '../../../kit'

/** Disables the back key while photos are being saved. Otherwise the user could go back and save the same photos again. */
export function StayHere() {
  useBackKey(() => {})
  return null
}
