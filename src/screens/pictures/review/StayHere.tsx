import { useBackKey } from '../../../kit'

/** The photos are being saved: the back key would tear them from their rows. */
export function StayHere() {
  useBackKey(() => {})
  return null
}
