import { type SyncedType, TYPES_BY_CLASS_NAME, TYPES_BY_ID } from '../src/entities/exchangedTypes'
import { isSqlValue } from '../src/platform/storage/sqliteTypes'
import { listLeftBehind, listTakenAlong } from './cast'
import { keepLastMainPhoto, keepOneMainPhoto } from './mainPhotos'
import { expectFile, expectNoFile, refuseNames } from './pictures'
import type { State } from './state'
import { isLocalId, type Store, type Thing, type Value } from './store'
import { columnsOf, referencesOf } from './tables'

export type SentRow = Readonly<Record<string, Value>>

/** The rows of a class that a device has changed, or its deletions. */
export interface ChangeSetEntry {
  readonly class: string
  readonly data: readonly SentRow[]
}

export interface Exchange extends Pick<State, 'files' | 'store'> {
  /** Everything that the change set changes has changed at this moment. */
  readonly moment: number
  /** names the device */
  readonly sender: string
  isForbidden(type: SyncedType, row: SentRow, isDeletion?: boolean): boolean
}

/** What a device is told of a row that it sent: the server's id, or that it must delete the row. */
interface Answer {
  id: Value
  api_id?: number
  delete?: true
}

interface Arrival {
  readonly type: SyncedType
  readonly sent: SentRow
  /** missing while the server has no such row */
  thing: Thing | undefined
  refused: boolean
}

/** Stores the changes and gives the answers by class. */
export function takeChangeSet(exchange: Exchange, sentEntries: readonly ChangeSetEntry[]): Record<string, Answer[]> {
  const { store, moment } = exchange
  const changeSet = sentEntries.map((entry) => ({ ...entry, data: entry.data.map(keepValues) }))
  const answers: Record<string, Answer[]> = {}
  for (const { class: className, data } of changeSet) {
    if (className !== 'Deleted') continue
    takeDeletions(exchange, data)
    answers[className] = data.map(({ id }) => ({ id: id! }))
  }

  const arrivals = changeSet.flatMap((entry) => listArrivals(exchange, entry))
  const isNewPhoto = ({ type, thing, refused }: Arrival) => type.className === 'Pictures' && !thing && !refused
  refuseNames(store, arrivals.filter(isNewPhoto))
  refuseIncomplete(store, arrivals)

  // References are read once all new rows have their ids.
  const added = arrivals.filter(({ thing, refused }) => !thing && !refused)
  for (const arrival of added) {
    const { type, sent } = arrival
    arrival.thing = findThing(store, type, sent) ?? store.create(type, sent.id, sent.api_id)
  }
  const chosen: Thing[] = []
  for (const arrival of arrivals) {
    const { type, sent, thing, refused } = arrival
    const list = (answers[type.className] ??= [])
    list.push(thing ? { id: sent.id!, api_id: thing.row.id } : { id: sent.id!, delete: true })
    if (!thing) continue
    const wasMainPhoto = thing.row.main_photo
    // The device gets the server's row, or its deletion, with the same reply.
    if (refused || thing.deleted || isOutdated(exchange, thing, sent)) store.touch(thing, moment)
    else storeRow(exchange, thing, sent)
    if (thing.row.main_photo && !wasMainPhoto) chosen.push(thing)
  }
  const waiting = added.flatMap(({ thing }) => store.listWaiting(thing!)).filter(({ row }) => row.main_photo)
  const earlier = waiting.filter((link) => !chosen.includes(link)).map((link) => ({ link, since: link.changed }))
  for (const { thing } of added) store.settleReferences(thing!, moment)
  for (const link of chosen) keepOneMainPhoto(store, link, moment)
  for (const { link, since } of earlier) keepLastMainPhoto(store, link, since, moment)
  if (changeSet.length > 0) store.remove(listLeftBehind(store), moment)
  return answers
}

/** What is no text or number counts as not sent: other devices couldn't store it. */
function keepValues(row: SentRow): SentRow {
  return Object.fromEntries(Object.entries(row).filter(([, value]) => isSqlValue(value)))
}

function takeDeletions({ files, store, moment, sender, isForbidden }: Exchange, deletions: readonly SentRow[]) {
  const things = deletions.flatMap(({ type_id, thing_id }) => {
    const type = TYPES_BY_ID.get(Number(type_id))
    const thing = type?.syncSave && store.get(type, thing_id!)
    return thing && !thing.deleted ? thing : []
  })
  const allowed = things.filter(({ type, row }) => !isForbidden(type, row, true))
  const gone = new Set([...allowed, ...listTakenAlong(store, allowed, things)])
  for (const thing of things) {
    if (gone.has(thing)) continue
    if (thing.type.className === 'Pictures') expectNoFile(thing, files, sender)
    store.touch(thing, moment)
  }
  store.remove([...gone], moment)
}

function listArrivals({ store, isForbidden }: Exchange, { class: className, data }: ChangeSetEntry): Arrival[] {
  const type = TYPES_BY_CLASS_NAME.get(className)
  if (!type?.syncSave || className === 'Deleted') return []
  return data.map((sent) => {
    const thing = findThing(store, type, sent)
    const refused = thing
      ? !thing.deleted && [thing.row, { ...thing.row, ...sent }].some((row) => isForbidden(type, row))
      : !isPossibleId(sent.api_id) || isForbidden(type, sent)
    return { type, sent, thing, refused: refused || isTooLong(sent) }
  })
}

/**
 * In letters. Forms end at 65,000, but notes that several people have begun are joined. With some millions the page of
 * everybody who opens them stands still.
 */
const LONGEST_TEXT = 500_000
export const TOO_LONG = {
  title: 'Text too long',
  body: 'Texts of more than 500,000 letters can’t be saved. What was there before is back.',
}

export const isTooLong = (row: SentRow) =>
  Object.values(row).some((value) => typeof value === 'string' && value.length > LONGEST_TEXT)

/** New rows count on from the largest id, and numbers are exact only up to twice this one. */
const LARGEST_ID = 2 ** 52

/** A row without an id is new. The server may not know an id that it gave with another folder. */
function isPossibleId(sent: Value | undefined): boolean {
  const id = Number(sent ?? 0)
  return Number.isInteger(id) && id >= 0 && id <= LARGEST_ID
}

/** A device that never got our answer sends a row once more without its server id. */
function findThing(store: Store, type: SyncedType, { id, api_id }: SentRow): Thing | undefined {
  return api_id ? store.get(type, api_id) : store.find(type, id!)
}

/**
 * Refuses rows that can't be without something that is gone, new rows that refer to a refused new one, and rows that would
 * leave their show.
 */
function refuseIncomplete(store: Store, arrivals: readonly Arrival[]) {
  const { refusedIds } = store
  const isIncomplete = ({ type, sent, thing }: Arrival) => {
    const showId = store.findShow(type, { ...thing?.row, ...sent })
    if (thing && thing.showId !== showId) return true
    return referencesOf(type).some(({ column, target, required }) => {
      const value = sent[column]
      if (!value) return false
      return (!thing && refusedIds.has(value)) || (required && findId(store, target, value, showId) === null)
    })
  }

  // What was refused before may be allowed by now.
  for (const { sent } of arrivals) refusedIds.delete(sent.id!)
  let count: number
  do {
    count = refusedIds.size
    for (const arrival of arrivals) {
      if (!arrival.thing?.deleted) arrival.refused ||= isIncomplete(arrival)
      if (arrival.refused && !arrival.thing && isLocalId(arrival.sent.id!)) refusedIds.add(arrival.sent.id!)
    }
  } while (refusedIds.size > count)
}

/** A device that never got our answer sends an edit once more. Others may have changed the thing since. */
function isOutdated({ sender }: Exchange, { edits, row }: Thing, { last_updated_time: time }: SentRow): boolean {
  return Boolean(time) && row.last_updated_time !== time && Object.values(edits?.[sender] ?? {}).includes(time!)
}

function storeRow({ store, moment, sender }: Exchange, thing: Thing, sent: SentRow) {
  const { id, last_updated_time = null } = sent
  thing.edits = { ...thing.edits, [sender]: { ...thing.edits?.[sender], [String(id)]: last_updated_time } }
  const values: Record<string, Value> = {}
  for (const column of columnsOf(thing.type)) {
    if (sent[column] !== undefined) values[column] = sent[column]
  }
  if (thing.type.className === 'Pictures') Object.assign(values, expectFile(thing, sent.upload, sender))
  store.save(thing, withServerIds(store, thing, values), moment)
}

/** The values with their references replaced by server ids. */
export function withServerIds(store: Store, { type, row }: Thing, values: SentRow): SentRow {
  const showId = store.findShow(type, { ...row, ...values })
  const references = referencesOf(type).filter(({ column }) => values[column])
  const ids = references.map(({ column, target }) => [column, findId(store, target, values[column]!, showId)])
  return { ...values, ...Object.fromEntries(ids) }
}

/**
 * The server id for a reference from a show; a local id whose row hasn't arrived yet stays. What is gone gives null, and so
 * does what belongs to another show.
 */
function findId(store: Store, target: SyncedType, value: Value, showId: number): Value {
  const thing = store.follow(target, value)
  if (thing) return thing.deleted || (thing.showId && thing.showId !== showId) ? null : thing.row.id
  return isLocalId(value) && !store.refusedIds.has(value) ? value : null
}
