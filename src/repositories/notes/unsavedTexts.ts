import { getManager, startTransaction } from '../../database'
import { captureException } from '../../platform/reporting/errorReporting'
import { quickStorage } from '../../platform/storage/quickStorage'
import { takeTurns } from '../../platform/takeTurns'
import { holdsText, withAdded } from '../../text/noteTexts'

// Texts that save themselves. They lie outside the database until it has them: a page that is closed can't wait for that.

/**
 * `former` is the text from which the user went on: another one that is stored by now came from elsewhere. `thing` tells what
 * the text is on, which may be gone.
 */
type SaveText = (text: string, former: string, thing?: string) => unknown

interface Typed {
  text: string
  /** Grows with each letter, also from one start to the next. */
  version: number
  /** What was stored last. */
  former: string
  /** What the database has, or is being given. Unknown after a failure. */
  stored?: string
  /** The name of what the text is on, as it was when the user began to type. */
  thing?: string
}

interface Saving {
  save: SaveText
  readThing: () => Promise<string | undefined>
  /** Tells the user once that it isn't stored. */
  tellFailure: () => void
  /** How long the user types nothing before the text is stored, in milliseconds. */
  pause?: number
}

/** What has been typed at a place and isn't stored for certain. */
interface Unsaved extends Typed, Saving {
  timer?: ReturnType<typeof setTimeout>
  /** When the first letter came that no save has taken. */
  waitingSince?: number
  /** One save at a time, so that an older text never follows a newer one. Resolves with the failure, if any. */
  saving: Promise<unknown>
  hasFailed: boolean
}

const PAUSE = 1000
/** Who types without a pause has the text stored this often. */
const LONGEST_WAIT = 3000
/** By then everybody has read what was stored. */
const READ_BY_ALL = 3000

const places = new Map<string, Unsaved>()
/** From the last run of the application, until their places are open again. */
const left = new Map<string, Typed>()
const listeners = new Set<() => void>()
const tellAll = () => listeners.forEach((listener) => listener())

export function watchUnsavedTexts(listener: () => void) {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** Undefined when the place has nothing but what is stored. */
export const getUnsavedText = (place: string) => places.get(place)?.text

let lastVersion = 0

/** Takes what was typed, and stores it soon. `former` is what stood there before the key press. */
export function keepText(place: string, text: string, former: string, saving: Saving) {
  const version = (lastVersion = Math.max(Date.now(), lastVersion + 1))
  const begun = { ...saving, former, stored: former, saving: Promise.resolve(), hasFailed: false }
  const unsaved: Unsaved = Object.assign(places.get(place) ?? begun, { text, version, ...saving })
  if (!places.has(place)) nameThing(unsaved).catch(captureException)
  places.set(place, unsaved)
  unsaved.waitingSince ??= Date.now()
  const longest = unsaved.waitingSince + LONGEST_WAIT - Date.now()
  clearTimeout(unsaved.timer)
  unsaved.timer = setTimeout(() => void storeText(place), Math.min(saving.pause ?? PAUSE, longest))
  keepForNextStart()
  tellAll()
}

async function nameThing(unsaved: Unsaved) {
  unsaved.thing = (await unsaved.readThing()) ?? unsaved.thing
  keepForNextStart()
}

/** Stores at once what waits there. After a failure, with which it resolves, the text stays unsaved until the next try. */
export async function storeText(place: string): Promise<unknown> {
  const unsaved = places.get(place)
  if (!unsaved) return
  clearTimeout(unsaved.timer)
  unsaved.waitingSince = undefined
  unsaved.saving = unsaved.saving.then(async () => {
    const { text, version, former, stored, thing, save } = unsaved
    if (text !== stored) {
      unsaved.stored = text
      try {
        await save(text, former, thing)
        await keepVersion(place, version).catch(captureException)
        unsaved.former = text
        unsaved.hasFailed = false
      } catch (error) {
        unsaved.stored = undefined
        if (!unsaved.hasFailed) unsaved.tellFailure()
        unsaved.hasFailed = true
        captureException(error, { extra: { place, length: text.length } })
        return error
      }
    }
    keepForNextStart()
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
  keepVersion(place, unsaved.version).catch(captureException)
  keepForNextStart()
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

const ENTRY = 'unsavedTexts'
const inTurn = takeTurns()
let isToBeKept = false

/** Writes no more often than the storage can take. */
function keepForNextStart() {
  if (isToBeKept) return
  isToBeKept = true
  inTurn(() => {
    isToBeKept = false
    return quickStorage.set(ENTRY, JSON.stringify(Object.fromEntries([...left, ...waitingTexts()])))
  }).catch(captureException)
}

function waitingTexts() {
  const waiting = [...places].filter(([, { text, former, stored }]) => text !== former || text !== stored)
  return waiting.map(([place, { text, version, former, stored, thing }]) => {
    return [place, { text, version, former, stored, thing }] as const
  })
}

const keepVersion = (place: string, version: number) =>
  startTransaction((manager) => manager.query('INSERT OR REPLACE INTO stored_texts VALUES (?, ?)', [place, version]))

/**
 * What was still waiting when the application ended. A browser that crashes may bring back what waited some seconds before:
 * the database has had it since, and perhaps what was typed after it.
 */
export async function readLeftTexts(): Promise<void> {
  const kept = Object.entries<Typed>(JSON.parse((await quickStorage.get(ENTRY)) ?? '{}'))
  const manager = await getManager()
  for (const [place, typed] of kept) {
    const [stored] = await manager.query('SELECT version FROM stored_texts WHERE place = ?', [place])
    if (!(typed.version <= Number(stored?.version))) left.set(place, typed)
  }
  const [newest] = await manager.query('SELECT max(version) AS version FROM stored_texts')
  lastVersion = Math.max(Number(newest!.version), ...kept.map(([, { version }]) => version || 0))
}

export const getLeftPlaces = () => [...left.keys()]

/** Goes on with what was left at a place, where `present` is stored. What others have written there since stays too. */
export function takeUpLeftText(place: string, present: string, saving: Saving) {
  const typed = left.get(place)
  if (!typed) return
  left.delete(place)
  // The database may have been given a newer text than it had confirmed.
  const former = [typed.stored, typed.former].find((text) => text?.trim() && holdsText(present, text)) ?? typed.former
  const text = withAdded(typed.text, present, former)
  keepText(place, text, present, saving)
  places.get(place)!.thing ??= typed.thing
}

/** What waits is stored no sooner than after a new start. */
export function leaveTexts() {
  for (const [place, typed] of waitingTexts()) left.set(place, typed)
  closePlaces()
}

export function forgetTexts(): Promise<void> {
  closePlaces()
  left.clear()
  return inTurn(() => quickStorage.remove(ENTRY))
}

function closePlaces() {
  for (const { timer } of places.values()) clearTimeout(timer)
  places.clear()
  tellAll()
}
