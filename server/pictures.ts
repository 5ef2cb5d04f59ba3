import { drawCard } from './demo/drawCard'
import type { State } from './state'
import type { Thing, Value } from './store'
import { typeOf } from './tables'

const pictures = typeOf('Pictures')
/** The widths of the small copies. Without one of these, a photo comes in full size. */
const SMALL_SIZES = [400, 800]
const FULL_SIZE = 1200

/**
 * A device that has taken a photo, or drawn on it, sends the file after the row. Until then nobody can have it, and never
 * when the device has lost the file of a new photo.
 */
export function expectFile(thing: Thing, upload: Value | undefined, sender: string) {
  if (upload) thing.sender = sender
  const isNew = thing.changed === 0
  return { needs_upload: upload || isNew ? 1 : thing.row.needs_upload! }
}

/** A device that has deleted the photo, and wasn't allowed to, no longer sends the file: the former one counts again. */
export function expectNoFile(thing: Thing, files: State['files'], sender: string) {
  const hasFormer = files.has(thing.row.id) || !thing.localId
  if (hasFormer && thing.sender === sender) thing.row.needs_upload = 0
}

/** Takes the file that is awaited. Any other is dropped, such as a drawing that somebody has drawn over since. */
export function takeFile({ clock, files, store }: State, id: string, file: Uint8Array, sender: string) {
  const thing = store.get(pictures, id) ?? store.find(pictures, id)
  if (!thing || thing.deleted) return
  if (thing.row.needs_upload && thing.sender === sender) {
    files.set(thing.row.id, file)
    thing.row.needs_upload = 0
  }
  // Also after a dropped file: its sender then gets the one that the others have.
  store.touch(thing, clock.tick())
}

/** Files from devices are kept in one size. Photos that never had a file are drawn. */
export function readFile({ files, store }: State, id: number, size: number): Uint8Array | undefined {
  const thing = store.get(pictures, id)
  if (!thing || thing.deleted) return undefined
  if (files.has(id) || thing.row.needs_upload) return files.get(id)
  return drawCard(id, Number(thing.row.department), SMALL_SIZES.includes(size) ? size : FULL_SIZE)
}
