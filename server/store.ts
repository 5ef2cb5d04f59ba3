import { SyncBy, type SyncedType, TYPES } from '../src/entities/exchangedTypes'
import { createRow, referencesOf, referencesTo, typeOf } from './tables'

export type Value = string | number | null

/** A row as it goes over the wire: `id` is the server's. */
export interface Row {
  id: number
  [column: string]: Value
}

/** All that the server knows of one row, also after its deletion. */
export interface Thing {
  readonly type: SyncedType
  readonly row: Row
  deleted: boolean
  /** When it last changed here. The row's own `last_updated_time` is the device's. */
  changed: number
  /** 0 for what all shows share. Nothing leaves its show. */
  showId: number
  /** its id on the device that made it */
  readonly localId: Value
  /** The times of the last edits that came from a device, by its local ids: it may have two rows of one thing. */
  edits?: Readonly<Record<string, Readonly<Record<string, Value>>>>
  /** of a photo: the device whose file is awaited */
  sender?: string
  /** of a demo scene: the shoot day that it was given, and which of `listDays` this was */
  demoDay?: { given: Value; index: number }
}

interface Change {
  readonly thing: Thing
  readonly moment: number
}

/** Local ids are never numbers, nor numbers written as text: those are the server's. */
export const isLocalId = (id: Value) => Number.isNaN(Number(id))

export class Store {
  private readonly things = new Map(TYPES.map((type) => [type, new Map<number, Thing>()]))
  private readonly lastIds = new Map<SyncedType, number>()
  private readonly byLocalId = new Map<string, Thing>()
  /** By show, in order. Of the changes of one thing the last one counts. */
  private readonly changes = new Map<number, Change[]>()
  /** Local ids of new rows that were refused. Nothing may refer to them. */
  readonly refusedIds = new Set<Value>()
  /** Things that refer to a row by its local id, since it hasn't arrived yet. */
  private readonly waiting = new Map<Value, Set<Thing>>()

  constructor(readonly firstId = 1) {}

  get(type: SyncedType, id: Value): Thing | undefined {
    return this.things.get(type)!.get(Number(id))
  }

  find(type: SyncedType, localId: Value): Thing | undefined {
    return this.byLocalId.get(`${type.id} ${localId}`)
  }

  /** What a reference names: by the server's id, or by the local one. */
  follow(type: SyncedType, id: Value): Thing | undefined {
    return isLocalId(id) ? this.find(type, id) : this.get(type, id)
  }

  /** The rows of a type that aren't deleted. */
  rows(className: string): Row[] {
    return this.list(typeOf(className)).flatMap(({ row, deleted }) => (deleted ? [] : row))
  }

  list(type: SyncedType): Thing[] {
    return [...this.things.get(type)!.values()]
  }

  /** Makes a thing without values: save it next. It gets a new id unless one is given. */
  create(type: SyncedType, localId: Value = null, id: Value = null): Thing {
    // What all shows share is the same on every server.
    const firstId = type.syncBy === SyncBy.Ref ? 1 : this.firstId
    const lastId = Math.max(this.lastIds.get(type) ?? 0, firstId - 1)
    const row = createRow(type, Number(id) || lastId + 1)
    const thing: Thing = { type, row, localId, deleted: false, changed: 0, showId: 0 }
    this.lastIds.set(type, Math.max(lastId, row.id))
    this.things.get(type)!.set(row.id, thing)
    if (localId) this.byLocalId.set(`${type.id} ${localId}`, thing)
    return thing
  }

  save(thing: Thing, values: Readonly<Record<string, Value>>, moment: number) {
    Object.assign(thing.row, values)
    for (const { column } of referencesOf(thing.type)) {
      const value = thing.row[column]
      if (typeof value !== 'string') continue
      const others = this.waiting.get(value) ?? new Set()
      this.waiting.set(value, others.add(thing))
    }
    this.touch(thing, moment)
  }

  /** Counts as a change: devices get the thing, or its deletion, with their next sync. */
  touch(thing: Thing, moment: number) {
    if (thing.changed === moment) return
    thing.changed = moment
    thing.showId ||= this.findShow(thing.type, thing.row)
    const changes = this.changes.get(thing.showId)
    if (changes) changes.push({ thing, moment })
    else this.changes.set(thing.showId, [{ thing, moment }])
  }

  /** Deletes things and all that can't be without them. Other references to them become null. */
  remove(things: readonly Thing[], moment: number) {
    const ids = new Map<SyncedType, Set<Value>>()
    for (const thing of things) {
      thing.deleted = true
      this.touch(thing, moment)
      const others = ids.get(thing.type) ?? new Set()
      ids.set(thing.type, others.add(thing.row.id))
    }
    const dependents: Thing[] = []
    for (const { type, column, target, required } of [...ids.keys()].flatMap(referencesTo)) {
      for (const other of this.things.get(type)!.values()) {
        if (other.deleted || !ids.get(target)!.has(other.row[column]!)) continue
        if (required) dependents.push(other)
        else this.save(other, { [column]: null }, moment)
      }
    }
    if (dependents.length > 0) this.remove(dependents, moment)
  }

  /** Things that refer to one that has just arrived by its local id. */
  listWaiting = ({ localId }: Thing): Thing[] => [...(this.waiting.get(localId) ?? [])]

  /** Puts the server id of a thing that has just arrived into the rows that wait for it. */
  settleReferences(thing: Thing, moment: number) {
    const { localId, type, row } = thing
    for (const other of this.listWaiting(thing)) {
      for (const { column, target } of referencesOf(other.type)) {
        const isSame = target === type && other.showId === thing.showId
        const waits = isSame && other.row[column] === localId && !other.deleted
        if (waits) this.save(other, { [column]: row.id }, moment)
      }
    }
    this.waiting.delete(localId)
  }

  /** What changed in a show after a moment, each thing once. */
  changedAfter(showId: number, moment: number): Thing[] {
    const changes = this.changes.get(showId) ?? []
    let start = changes.length
    while (start > 0 && changes[start - 1]!.moment > moment) start--
    return changes.slice(start).flatMap((change) => (change.thing.changed === change.moment ? change.thing : []))
  }

  /** The same for all shows. */
  listChangedAfter(moment: number): Thing[] {
    return [...this.changes.keys()].flatMap((showId) => this.changedAfter(showId, moment))
  }

  /** The show that a row belongs to: by itself, by its production, or by what it refers to once its production is gone. */
  findShow(type: SyncedType, row: Readonly<Record<string, Value>>): number {
    if (type.className === 'Episodics') return Number(row.id)
    const ofProduction = this.get(typeOf('Productions'), row.prod_id ?? 0)?.showId
    const ofOthers = () => referencesOf(type).map(({ column, target }) => this.follow(target, row[column] ?? 0)?.showId)
    return Number(row.episodic_id) || ofProduction || ofOthers().find(Boolean) || 0
  }
}
