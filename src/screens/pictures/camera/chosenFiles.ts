import type { ChosenFile, PickedPicture } from '../../../platform/device/photoLibraryTypes'
import { captureException } from '../../../platform/reporting/errorReporting'
import { quickStorage } from '../../../platform/storage/quickStorage'
import { takeTurns } from '../../../platform/takeTurns'

// Chosen files come one by one. That goes on when the user closes the camera meanwhile, and ends with the page.

const inTurn = takeTurns()

/** Under this name stands how many are still to come. */
const ENTRY = 'photosToCome'
let toCome = 0

function count(change: number) {
  toCome += change
  quickStorage.set(ENTRY, String(toCome)).catch(captureException)
}

/** Hands on each photo, or null for a file that is none, and in the end gives the names of those files. */
export function takeIn(files: readonly ChosenFile[], onFile: (photo: PickedPicture | null) => Promise<void>) {
  count(files.length)
  return inTurn(async () => {
    const others: string[] = []
    for (const { name, read } of files) {
      const photo = await read()
      if (!photo) others.push(name)
      await onFile(photo)
      count(-1)
    }
    return others
  })
}

/** Does something in the end, if some are still to come. */
export async function whenAllHaveCome(work: () => Promise<void>) {
  if (toCome > 0) await inTurn(work)
}

/** How many never came, because the page was closed. It is told once. */
export async function countMissing(): Promise<number> {
  const expected = toCome
  const left = Number(await quickStorage.get(ENTRY))
  count(0)
  return left - expected
}
