import { captureException } from '../platform/reporting/errorReporting'

/** `former` is the text from which the user went on: another one that is stored by now came from elsewhere. */
export type SaveText = (text: string, former: string) => unknown

/** What has been typed at a place and isn't stored for certain. */
interface Unsaved {
  text: string
  /** What was stored last. */
  former: string
  /** What the database has, or is being given. Unknown after a failure. */
  stored?: string
  save: SaveText
  /** Tells the user once that it isn't stored. */
  tellFailure: () => void
  timer?: ReturnType<typeof setTimeout>
  /** One save at a time, so that an older text never follows a newer one. */
  saving: Promise<void>
  hasFailed: boolean
}

interface Saving extends Pick<Unsaved, 'save' | 'tellFailure'> {
  /** In milliseconds. */
  pause?: number
}

const PAUSE = 1000
/** By then everybody has read what was stored. */
const READ_BY_ALL = 3000

const places = new Map<string, Unsaved>()
const listeners = new Set<() => void>()
const tellAll = () => listeners.forEach((listener) => listener())

export function watchUnsavedTexts(listener: () => void) {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** Undefined when the place has nothing but what is stored. */
export const getUnsavedText = (place: string) => places.get(place)?.text

/** Takes what was typed, and stores it once the user pauses. `former` is what stood there before the key press. */
export function keepText(place: string, text: string, former: string, { pause = PAUSE, ...how }: Saving) {
  const begun = { text, ...how, former, stored: former, saving: Promise.resolve(), hasFailed: false }
  const unsaved: Unsaved = places.get(place) ?? begun
  clearTimeout(unsaved.timer)
  places.set(place, Object.assign(unsaved, { text, ...how, timer: setTimeout(() => void storeText(place), pause) }))
  tellAll()
}

/** Stores at once what waits there. After a failure the text stays unsaved until the next try. */
export async function storeText(place: string) {
  const unsaved = places.get(place)
  if (!unsaved) return
  clearTimeout(unsaved.timer)
  unsaved.saving = unsaved.saving.then(async () => {
    const { text, former, stored, save } = unsaved
    if (text !== stored) {
      unsaved.stored = text
      try {
        await save(text, former)
        unsaved.former = text
        unsaved.hasFailed = false
      } catch (error) {
        unsaved.stored = undefined
        if (!unsaved.hasFailed) unsaved.tellFailure()
        unsaved.hasFailed = true
        return captureException(error, { extra: { place, length: text.length } })
      }
    }
    if (unsaved.text === unsaved.stored) forgetSoon(place, unsaved)
  })
  return unsaved.saving
}

export const storeAllTexts = () => Promise.all([...places.keys()].map((place) => storeText(place)))

/** Another way has stored a text for this place: it counts in place of the one that waits. */
export function replaceText(place: string, text: string) {
  const unsaved = places.get(place)
  if (!unsaved) return
  Object.assign(unsaved, { text, former: text, stored: text, hasFailed: false })
  forgetSoon(place, unsaved)
  tellAll()
}

function forgetSoon(place: string, unsaved: Unsaved) {
  clearTimeout(unsaved.timer)
  unsaved.timer = setTimeout(() => {
    places.delete(place)
    tellAll()
  }, READ_BY_ALL)
}
