import type { Store, Thing } from '../../server/store'
import { referencesOf } from '../../server/tables'
import { type SyncedType, TYPES_BY_CLASS_NAME, TYPES_BY_ID, TYPES_BY_TABLE } from '../../src/entities/exchangedTypes'
import type { SqlRow, SqlValue } from '../../src/platform/storage/sqliteTypes'
import type { ChangeSetEntry } from '../../src/sync/upload/changeSet'
import type { Acknowledgement } from '../../src/sync/upload/serverIds'
import { serverColumns } from '../../src/sync/download/serverColumns'
import type { Edit } from './client/writer'
import type { Device } from './device'

/** An edit or a deletion that was committed on a device. */
interface Memory extends Edit {
  device: Device
  type: SyncedType
  hasArrived: boolean
  /** of a deletion */
  wasRefused: boolean
}

interface SentRow {
  device: Device
  type: SyncedType
  row: SqlRow
  answer: Acknowledgement | undefined
  /** all rows of the type that were sent together */
  data: readonly SqlRow[]
  isRefused: boolean
}

interface Answer {
  save: Record<string, Acknowledgement[]> & { perm_error?: { classes: string[] } }
}

const describe = ({ device, kind, table, row }: Memory) => `${table} ${row.id} ${kind} on ${device.name}`

/** Remembers what people did and what of it has reached the server, to find what was lost on the way. */
export class History {
  /** What must never happen. */
  readonly problems = new Set<string>()
  private memories: Memory[] = []
  /** By type and time, and by the row too: two edits of a type seldom happen in the same millisecond. */
  private readonly byTime = new Map<string, Memory>()
  /** Of rows sent as new, by local id: how often the application had been started by then. */
  private readonly startsWhenSent = new Map<string, number>()
  /** New rows that the server didn't want: they go, with what was changed in them since. */
  private readonly refusedIds = new Set<SqlValue>()
  /** The last edits with which the server got a photo's file, or awaits it. */
  private readonly withFile = new Map<Thing, Memory>()

  /** New rows whose server ids have reached the device. */
  private arrived: { device: Device; type: SyncedType; id: SqlValue }[] = []

  /** The edits of each thing that the server has stored, in order. */
  private readonly stored = new Map<Thing | undefined, Memory[]>()
  /** Photos whose last drawing can't reach all devices. */
  readonly unsurePhotos = new Set<Thing>()
  /** Nothing makes the files and the row of a photo change at once: these may be there or not. */
  readonly interruptedDrawings = new Set<string>()

  constructor(private readonly store: Store) {}

  add(device: Device, edits: readonly Edit[]) {
    for (const edit of edits) {
      const type = TYPES_BY_TABLE.get(edit.table)!
      const memory: Memory = { ...edit, device, type, hasArrived: false, wasRefused: false }
      this.memories.push(memory)
      if (edit.kind === 'deleted') continue
      const time = `${type.id} ${edit.row.last_updated_time}`
      for (const key of [time, `${time} ${edit.row.id}`]) this.byTime.set(key, memory)
    }
  }

  /** The device was wiped, and what it had not sent is gone. */
  forget(device: Device) {
    this.memories = this.memories.filter((memory) => memory.device !== device)
    this.forgetReplies(device)
    for (const [thing, memory] of this.withFile) {
      if (memory.device === device && thing.row.needs_upload) this.unsurePhotos.add(thing)
    }
  }

  /** The server has taken a change set. The device may never hear of it. */
  onSync(device: Device, changeSet: readonly ChangeSetEntry[], { save }: Answer) {
    const refused = save.perm_error?.classes ?? []
    for (const { class: className, data } of changeSet) {
      const type = TYPES_BY_CLASS_NAME.get(className)!
      const answers = new Map(save[className]?.map((answer) => [answer.id ?? answer.api_id, answer]))
      for (const row of data) {
        const answer = answers.get((row.id ?? row.api_id) as string)
        if (className === 'Deleted') this.onDeletion(device, row, refused)
        else this.onRow({ device, type, row, answer, data, isRefused: refused.includes(className) })
      }
    }
  }

  /** The device has got the whole reply. */
  onReply(device: Device, { perm_error, ...save }: Answer['save']) {
    for (const [className, answers] of Object.entries(save)) {
      const type = TYPES_BY_CLASS_NAME.get(className)!
      for (const { id, api_id } of answers) if (id && api_id) this.arrived.push({ device, type, id })
    }
  }

  /** The application ends before it can store them. */
  forgetReplies(device: Device) {
    this.arrived = this.arrived.filter((row) => row.device !== device)
  }

  /** Without its server id a row would stand beside the one that the next user downloads. */
  async checkSignedOut(device: Device) {
    for (const { type, id } of this.arrived.filter((row) => row.device === device)) {
      const rows = await device.read(`SELECT 1 FROM ${type.tableName} WHERE id = ? AND api_id IS NULL`, [id])
      if (rows.length > 0) this.problems.add(`${device.name}: the server id of ${type.tableName} ${id} is lost`)
    }
    this.forgetReplies(device)
  }

  private onDeletion(device: Device, { type_id, thing_id }: SqlRow, refused: readonly string[]) {
    const thing = this.store.get(TYPES_BY_ID.get(type_id as number)!, thing_id!)
    // A row may have been deleted before the device knew the server's id for it.
    const isSame = ({ kind, type, row }: Memory) =>
      kind === 'deleted' && type.id === type_id && (row.api_id ? row.api_id === thing_id : row.id === thing?.localId)
    const memories = this.memories.filter(isSame)
    // A row whose server id arrives late may have gone with what it can't be without.
    const isLate = this.memories.some((memory) => memory.row.id === thing?.localId && !memory.row.api_id)
    if (memories.length === 0 && !isLate) {
      this.problems.add(`${device.name} deleted ${thing_id} of type ${type_id}, but nobody has`)
    }
    for (const memory of memories) {
      memory.hasArrived = true
      memory.wasRefused ||= refused.includes(memory.type.className)
    }
  }

  private onRow({ device, type, row, answer, data, isRefused }: SentRow) {
    const time = `${type.id} ${row.last_updated_time}`
    const memory = this.byTime.get(`${time} ${row.id}`) ?? this.byTime.get(time)
    const name = `${type.tableName} ${row.id} of ${device.name}`
    if (!memory) return void this.problems.add(`${name} was sent, but nobody has edited it`)
    memory.hasArrived = true
    const mixed = serverColumns(type.tableName).filter((column) => {
      return row[column] !== null && String(row[column]) !== String(memory.row[column])
    })
    if (mixed.length > 0) this.problems.add(`${name} was sent with ${mixed.join()} of another edit`)

    if (!row.api_id && !this.startsWhenSent.has(row.id as string)) {
      this.startsWhenSent.set(row.id as string, device.starts)
    }
    if (answer?.delete) this.refusedIds.add(row.id!)
    const thing = answer?.api_id ? this.store.get(type, answer.api_id) : undefined
    // A device may have two rows of one thing: then the last one counts.
    const isStored = data.some((sent) => sent.last_updated_time === thing?.row.last_updated_time)
    const edits = this.stored.get(thing) ?? []
    const isRepeated = edits.includes(memory)
    const hasReason = isRefused || isRepeated || answer?.delete || thing?.deleted || this.lacksReference(memory)
    if (!isStored && !hasReason) this.problems.add(`${name} was not stored by the server`)
    // Its file may still arrive, in place of a former one that is awaited.
    if (thing && isRefused && row.upload) this.unsurePhotos.add(thing)
    if (!thing || !isStored) return
    const isLast = row.last_updated_time === thing.row.last_updated_time
    if (isRepeated && isLast && edits.at(-1) !== memory) this.problems.add(`${name} undoes what was changed since`)
    if (!isRepeated) this.stored.set(thing, [...edits, memory])
    if (!row.upload) return
    this.withFile.set(thing, memory)
    this.unsurePhotos.delete(thing)
  }

  /** Edits that never reached the server, and deleted rows that are back. */
  findLost(): string[] {
    const last = new Map(this.memories.map((memory) => [`${memory.device.name} ${memory.row.id}`, memory]))
    return [...last.values()].flatMap((memory) => {
      const { kind, type, row, hasArrived, wasRefused } = memory
      const thing = row.api_id ? this.store.get(type, row.api_id) : this.store.find(type, row.id!)
      if (kind !== 'deleted') {
        const hasReason =
          thing?.deleted ||
          this.refusedIds.has(row.id!) ||
          this.lacksReference(memory) ||
          this.findLastOf(memory) !== memory
        return !hasArrived && !hasReason ? `${describe(memory)}: the server has never learnt of it` : []
      }
      return !thing || thing.deleted || wasRefused || this.mayReturn(memory) ? [] : `${describe(memory)}: it is back`
    })
  }

  /** Whether somebody has typed this line on the device. */
  hasTyped(device: Device, line: string): boolean {
    const isNew = ({ row, former }: Memory) =>
      Object.entries(row).some(([column, text]) => text !== former?.[column] && String(text).split('\n').includes(line))
    return this.memories.some((memory) => memory.device === device && isNew(memory))
  }

  /** Whether the server has ever had a row that says this. */
  hasStored(word: string): boolean {
    return [...this.stored.values()]
      .flat()
      .some(({ row }) => Object.values(row).some((text) => String(text).includes(word)))
  }

  /** A device may have two rows of one thing for a while: what was changed in the first goes on in the other. */
  private findLastOf(memory: Memory): Memory {
    const { device, type, row } = memory
    const isSame = (other: Memory) =>
      other.device === device && other.type === type && row.api_id !== null && other.row.api_id === row.api_id
    return this.memories.findLast(isSame) ?? memory
  }

  /** On Wi-Fi a sync takes along the files of all photos that the user took or last drew on, once it has sent their rows. */
  async checkSentPhotos(device: Device, userId: number) {
    for (const { id } of await device.read('SELECT id FROM pictures WHERE upload = 1 AND dirty IS NOT ?', [userId])) {
      const last = this.memories.findLast((memory) => memory.device === device && memory.row.id === id && memory.shot)
      if (last?.row.last_updated_user === userId) this.problems.add(`${device.name}: photo ${id} still waits`)
    }
  }

  /** What the last photo or drawing of a picture shows. One that came back after its deletion has lost its file. */
  lastShot(thing: Thing): string | undefined {
    const isSame = ({ row, type }: Memory) =>
      type === thing.type && (row.api_id === thing.row.id || row.id === thing.localId)
    const last = this.withFile.get(thing)
    const memories = this.memories.filter(({ device }) => device === last?.device).filter(isSame)
    if (memories.some(({ kind }) => kind === 'deleted')) return undefined
    const shots = memories.filter(({ shot }) => shot)
    // A device may have two rows of one photo. Were both drawn on, either file may be the last to go up.
    if (new Set(shots.map(({ row }) => row.id)).size > 1) return undefined
    // The server may have renamed it.
    const names = [last?.row.file_name, last?.row.mobile_file_name]
    const shot = (shots.findLast(({ row }) => names.includes(row.file_name)) ?? shots.at(-1))?.shot
    return this.interruptedDrawings.has(shot!) ? undefined : shot
  }

  /**
   * A row that was deleted before its server id arrived is gone for good only while the application runs, and nobody else
   * who uses the device has downloaded the row meanwhile.
   */
  private mayReturn({ device, row }: Memory): boolean {
    const starts = this.startsWhenSent.get(row.id as string)
    return !row.api_id && starts !== undefined && (starts < device.starts || device.userIds.size > 1)
  }

  /** The row can't be without something that is gone. */
  private lacksReference({ type, row }: Memory): boolean {
    return referencesOf(type).some(({ column, target, required }) => {
      const value = row[column]
      if (!required || !value) return false
      const thing = this.store.follow(target, value)
      return !thing || thing.deleted
    })
  }
}
