import { isPlainName, pictureNameOf } from '../src/repositories/pictures/fileNames'
import { drawCard } from './demo/drawCard'
import type { State } from './state'
import type { Store, Thing, Value } from './store'
import { typeOf } from './tables'

const pictures = typeOf('Pictures')
/** The widths of the small copies. Without one of these, a photo comes in full size. */
const SMALL_SIZES = [400, 800]
const FULL_SIZE = 1200

/**
 * Devices keep the photos of all shows in one folder, by the names in their rows. A new photo whose name leads to others'
 * files is refused.
 */
export function refuseNames(
  store: Store,
  newPhotos: readonly { sent: Readonly<Record<string, Value>>; refused: boolean }[],
) {
  if (newPhotos.length === 0) return
  const owners = new Map<string, unknown>(store.rows('Pictures').map((row) => [keyOf(row.file_name), row]))
  for (const photo of newPhotos) {
    const { id, file_name } = photo.sent
    if (!file_name) continue
    const name = plainOf(file_name)
    const owner = owners.get(keyOf(file_name)) ?? id
    photo.refused = !isPlainName(name) || pictureNameOf(name) !== name || owner !== id
    if (!photo.refused) owners.set(keyOf(file_name), id)
  }
}

/** Some file systems don't tell "A.jpg" from "a.jpg", or the two ways to write "é". */
const plainOf = (name: Value | undefined) =>
  String(name ?? '')
    .normalize()
    .toLowerCase()
/** The copies for a user are called the same for "a" and "a.". */
const keyOf = (name: Value | undefined) => plainOf(name).replace(/\.$/, '')

/**
 * The values that a device can't choose. One that has taken a photo, or drawn on it, sends the file after the row: until
 * then nobody can have it, and never when the device has lost the file of a new photo. A known photo keeps its name.
 */
export function expectFile(thing: Thing, upload: Value | undefined, sender: string) {
  if (upload) thing.sender = sender
  if (thing.changed === 0) return { needs_upload: 1 }
  return { needs_upload: upload ? 1 : thing.row.needs_upload!, file_name: thing.row.file_name! }
}

/** A user and the device, as `senderOf` names them. */
const deviceOf = (sender: string) => sender.slice(sender.indexOf(' '))

/**
 * A device that has deleted the photo, and wasn't allowed to, no longer sends the file, whoever of its users has drawn on
 * it: the former one counts again.
 */
export function expectNoFile(thing: Thing, files: State['files'], sender: string) {
  const hasFormer = files.has(thing.row.id) || !thing.localId
  if (hasFormer && thing.sender && deviceOf(thing.sender) === deviceOf(sender)) thing.row.needs_upload = 0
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
