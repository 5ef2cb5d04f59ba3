import type { TimeOf } from '../../server/reply'
import type { Store, Thing } from '../../server/store'
import type { SyncedType } from '../../src/entities/exchangedTypes'
import type { SqlRow } from '../../src/platform/storage/sqliteTypes'
import type { Device } from './device'

interface Version {
  row: SqlRow
  since: number
}

/** What the server has had of each thing, and until when devices have heard of it. */
export class Versions {
  private readonly byThing = new Map<Thing, Version[]>()
  private noted = 0
  /** By device and show, as of the last question. */
  private readonly heard = new Map<string, TimeOf>()

  constructor(private readonly store: Store) {
    this.note()
  }

  /** After each exchange: what the office does and undoes in between nobody hears of. */
  note() {
    const changed = this.store.listChangedAfter(this.noted)
    for (const thing of changed) {
      const version = { row: { ...thing.row }, since: thing.changed }
      this.byThing.set(thing, [...(this.byThing.get(thing) ?? []), version])
    }
    this.noted = Math.max(this.noted, ...changed.map((thing) => thing.changed))
  }

  /** The times in a device's question tell what it has stored. */
  hear(device: Device, showId: number, timeOf: TimeOf) {
    this.heard.set(`${device.name} ${showId}`, timeOf)
  }

  /** Until when the device has surely heard of such a row. */
  heardUntil(device: Device, type: SyncedType, row: SqlRow): number {
    return this.heard.get(`${device.name} ${this.store.findShow(type, row)}`)?.(type) ?? 0
  }

  /** What a thing was at that moment, and has been since. */
  listSince(thing: Thing, moment: number): SqlRow[] {
    const versions = this.byThing.get(thing) ?? []
    const isPast = (next?: Version) => next !== undefined && next.since <= moment
    return versions.filter((_, index) => !isPast(versions[index + 1])).map(({ row }) => row)
  }
}
