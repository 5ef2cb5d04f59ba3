import { type EntityManager, sqlBatch } from '../../database'
import type { DepartmentAbbrev } from '../../entities/departments/departmentList'
import {
  CmEpisodicActor,
  CmEpisodicCharacter,
  CmSceneNote,
  HaEpisodicActor,
  HaEpisodicCharacter,
  HaSceneNote,
  MuEpisodicActor,
  MuEpisodicCharacter,
  MuSceneNote,
  PrEpisodicActor,
  PrEpisodicCharacter,
  PrSceneNote,
  SetNote,
} from '../../entities/departments/notes'
import { compareEpisodeNumber } from '../../text/orderings'
import type { Column } from '../../entities/columns'
import { toStored } from '../../entities/entity'
import type { SqlRow, SqlValue } from '../../platform/storage/sqliteTypes'
import { addRow, changeRow } from '../rows'
import { chunkArray } from '../sql/chunkArray'
import { holdsText, joinTexts, withAdded } from '../../text/noteTexts'
import { OwnNote } from './ownNotes'

/** Each department keeps its notes on a kind of thing in a table of its own. */
const NOTES = {
  scene: { CM: CmSceneNote, HA: HaSceneNote, MU: MuSceneNote, PR: PrSceneNote },
  character: { CM: CmEpisodicCharacter, HA: HaEpisodicCharacter, MU: MuEpisodicCharacter, PR: PrEpisodicCharacter },
  actor: { CM: CmEpisodicActor, HA: HaEpisodicActor, MU: MuEpisodicActor, PR: PrEpisodicActor },
}
const THING_COLUMNS = { scene: 'scene_id', character: 'episodic_character_id', actor: 'episodic_actor_id' }
export const TEXT_COLUMNS = { CM: 'cm_note', HA: 'h_note', MU: 'm_note', PR: 'pr_note' } as const

type Kind = keyof typeof NOTES
/** Set decoration has notes on sets alone. */
export type NotingDepartment = keyof typeof TEXT_COLUMNS
type Note<K extends Kind, D extends NotingDepartment> = InstanceType<(typeof NOTES)[K][D]>
type Fields<K extends Kind, D extends NotingDepartment> = ConstructorParameters<(typeof NOTES)[K][D]>[0]

export const hasNotes = (department: DepartmentAbbrev): department is NotingDepartment => department in TEXT_COLUMNS

/** The department's text in a row that has one. */
export const textOfNote = (department: NotingDepartment, row: object | null | undefined) =>
  ((row as Record<string, unknown> | null | undefined)?.[TEXT_COLUMNS[department]] ?? null) as string | null

/** The compiler takes all of them for the table of the costume notes on scenes. */
interface NoteTable {
  readonly Entity: typeof CmSceneNote
  /** The columns that tell what a note is on. */
  readonly place: readonly 'scene_id'[]
  readonly text: 'cm_note'
}

const noteTable = (Entity: { readonly table: string }, place: readonly string[], text: string) =>
  ({ Entity, place, text }) as unknown as NoteTable
const tableOf = (kind: Kind, department: NotingDepartment) =>
  noteTable(NOTES[kind][department], [THING_COLUMNS[kind]], TEXT_COLUMNS[department])

/** Those on a set are kept by production. */
const SET_NOTES = noteTable(SetNote, ['set_id', 'prod_id'], 'note')
export const NOTE_TABLES = [
  SET_NOTES,
  ...(Object.keys(NOTES) as Kind[]).flatMap((kind) =>
    (Object.keys(TEXT_COLUMNS) as NotingDepartment[]).map((department) => tableOf(kind, department)),
  ),
]

interface SetNoteFields {
  set_id: number | null
  prod_id: number | null
  episodic_id: number
  note: string
}

/** The last word in each field: only the notes have room for what everybody says. */
function lastFields({ Entity }: NoteTable, rows: readonly SqlRow[]): Record<string, string> {
  const columns = Object.entries<Column>(Entity.columns).filter(([, { kind }]) => kind === 'varchar' || kind === 'text')
  return Object.fromEntries(columns.map(([name]) => [name, String(rows.findLast((row) => row[name])?.[name] ?? '')]))
}

const byServerId = (one: SqlRow, other: SqlRow) => Number(one.api_id ?? Infinity) - Number(other.api_id ?? Infinity)

/**
 * The rows that an edit goes into. On a scene it is the user's own, or the one that was left alone for longest. A note that
 * only its author has written, and that the newest doesn't say, waits for its author's device to join them.
 */
function chooseWritten({ place, text }: NoteTable, rows: readonly SqlRow[], userId: number): SqlRow[] {
  const newest = String(rows.at(-1)![text] ?? '')
  const isRead = ({ created_by, last_updated_user, [text]: note }: SqlRow) =>
    created_by !== last_updated_user || holdsText(newest, String(note ?? ''))
  const read = rows.filter(isRead)
  if (!place.includes('scene_id')) return read
  return [rows.findLast((row) => row.created_by === userId) ?? read[0]!]
}

/** What all of them say: that of the newest, with the others in the order of their server ids, and the own one as it is now. */
async function joinNotes(text: string, newest: SqlRow, notes: readonly SqlRow[], own?: OwnNote, isNew = false) {
  const textOf = (note: SqlRow) => String(note[text] ?? '')
  let joined = textOf(newest)
  const add = (note: SqlRow, other: string) => {
    joined = byServerId(note, newest) < 0 ? joinTexts(other, joined) : joinTexts(joined, other)
  }
  for (const note of notes) {
    if (note !== newest && note !== own?.row) add(note, own?.leaveOut(textOf(note)) ?? textOf(note))
  }
  if (!own || own.row === newest) return joined
  const renewed = await own.renewIn(joined)
  if (renewed !== undefined) return renewed
  if (isNew || !own.wasRead) add(own.row, own.text)
  return joined
}

interface Arrival {
  /** The server ids of rows that are new here, and of those and the ones that the server has changed. */
  arrived: ReadonlySet<SqlValue>
  changed: ReadonlySet<SqlValue>
  userId: number
}

type ListIds = (table: string) => readonly number[]

export class NoteRepository {
  constructor(readonly manager: EntityManager) {}

  /** The latest notes of those departments that have any. */
  async getNewest<K extends Kind>(kind: K, thingId: number, departments: readonly DepartmentAbbrev[]) {
    const noting = departments.filter(hasNotes)
    const found = await sqlBatch(
      this.manager,
      noting.map((department) => {
        const notes = this.notes(tableOf(kind, department), { [THING_COLUMNS[kind]]: thingId })
        return notes.orderBy('last_updated_time', 'desc').limit(1)
      }),
    )
    const entries = noting.flatMap((department, index) =>
      found[index]!.map((row) => [department, new NOTES[kind][department](row)]),
    )
    return Object.fromEntries(entries) as { [D in NotingDepartment]?: Note<K, D> }
  }

  /** The latest note for each of the productions that use the set, in their order. */
  async getSetNotes(setId: number, productionIds: readonly number[]) {
    const rows = await this.manager.db
      .selectFrom('set_prods as use')
      .innerJoin('productions as p', 'p.api_id', 'use.prod_id')
      .select((eb) => [
        'use.set_id',
        'use.prod_id',
        'p.episode_num',
        eb
          .selectFrom('set_notes as n')
          .select('n.note')
          .whereRef('n.set_id', '=', 'use.set_id')
          .whereRef('n.prod_id', '=', 'use.prod_id')
          .orderBy('n.last_updated_time', 'desc')
          .limit(1)
          .as('note'),
      ])
      .where('use.set_id', '=', setId)
      .where('use.prod_id', 'in', productionIds)
      .groupBy('use.prod_id')
      .execute()
    return rows.sort((a, b) => compareEpisodeNumber(a.episode_num, b.episode_num))
  }

  saveSetNote(fields: SetNoteFields, userId: number, former?: string): Promise<void> {
    return this.write(SET_NOTES, fields, userId, former)
  }

  async save<K extends Kind, D extends NotingDepartment>(
    kind: K,
    department: D,
    thingId: number,
    fields: Fields<K, D>,
    userId: number,
    former?: string,
  ): Promise<void> {
    await this.write(tableOf(kind, department), { ...fields, [THING_COLUMNS[kind]]: thingId }, userId, former)
  }

  /** There may be several rows: `docs/data.md` shows what becomes of them. `former` is the text as the user has read it. */
  private async write(table: NoteTable, fields: object, userId: number, former?: string): Promise<void> {
    const { Entity, text } = table
    const rows: SqlRow[] = await this.notes(table, fields).orderBy('last_updated_time').execute()
    const newest = rows.at(-1)
    const typed = (fields as CmSceneNote)[text]
    const stored = newest?.[text] as string | null | undefined
    const joined = typed == null ? typed : withAdded(typed, stored, former)
    const values = new Entity({ ...newest, ...toStored(Entity, { ...fields, [text]: joined }) })
    const own = await OwnNote.find(this.manager, rows, text)
    const isBegunApart = !own && former?.trim() === '' && Boolean(stored?.trim() && typed?.trim())
    if (!newest || isBegunApart) {
      const note = await addRow(this.manager, Entity, values, userId)
      await this.makeNewest(note, new Entity(newest))
      return void (typed && (await OwnNote.begin(this.manager, note.id, typed, joined!)))
    }
    await (typed == null ? own?.keepWhole(stored ?? '') : own?.change(typed, joined!, former))
    const written = own ? [own.row] : chooseWritten(table, rows, userId)
    const isOneOfSeveral = written.length < rows.length
    for (const { id, api_id } of written) {
      const note = await changeRow(this.manager, Entity, String(id ?? api_id), values, userId, {
        alwaysStamped: isOneOfSeveral,
      })
      if (isOneOfSeveral) await this.makeNewest(note!, new Entity(newest))
    }
  }

  /**
   * Two people may each have begun the notes on a thing before they knew of each other's. Only one row would be shown, and
   * the other replaced unread: so the device on which somebody has written takes in what arrives, and sees to it that their
   * text stands there as it is now. Both lists give the server ids of the rows of a table that the device has just got.
   */
  async joinArrived(userId: number, listNew: ListIds, listChanged: ListIds): Promise<void> {
    for (const table of NOTE_TABLES) {
      const arrived = new Set<SqlValue>(listNew(table.Entity.table))
      const changed = new Set<SqlValue>([...arrived, ...listChanged(table.Entity.table)])
      const meetings = await this.findMeetings(table, [...changed])
      for (const place of meetings) await this.join(table, place, { arrived, changed, userId })
    }
  }

  /** Of the notes with these ids those that are not the only one, one for each place. */
  private async findMeetings({ Entity, place }: NoteTable, ids: readonly SqlValue[]): Promise<SqlRow[]> {
    const places = new Map<string, SqlRow>()
    for (const chunk of chunkArray(ids)) {
      const found = await this.manager.query(
        `SELECT ${place.join()} FROM ${Entity.table} one JOIN ${Entity.table} other USING (${place.join()})
         WHERE one.rowid <> other.rowid AND one.api_id IN (${chunk.map(() => '?').join()})`,
        chunk,
      )
      for (const note of found) places.set(Object.values(note).join(), note)
    }
    return [...places.values()]
  }

  private async join(table: NoteTable, place: SqlRow, { arrived, changed, userId }: Arrival) {
    const { Entity, text } = table
    const notes: SqlRow[] = await this.notes(table, place).orderBy('last_updated_time').execute()
    const isNew = ({ api_id }: SqlRow) => arrived.has(api_id!)
    const newest = notes.at(-1)!
    const known = notes.filter((note) => !isNew(note))
    const own = await OwnNote.find(this.manager, known, text)
    const row = own?.row ?? known.findLast((note) => note.dirty !== null)
    if (!row) return
    // Of those that were here the newest was shown.
    const read = notes.filter((note) => isNew(note) || note === known.at(-1)).sort(byServerId)
    const fields = { ...lastFields(table, read), [text]: await joinNotes(text, newest, read, own, isNew(newest)) }
    const others = notes.filter((note) => note !== own?.row)
    if (others.length === 1 && changed.has(others[0]!.api_id!)) await own?.markSentAsRead()
    // Two devices that differ in a blank line would change it in turns without end.
    const isSaid = (text: string, other: string) => holdsText(text, other) && holdsText(other, text)
    if (Object.entries(fields).every(([name, value]) => isSaid(value, String(newest[name] ?? '')))) return
    await own?.keepWhole(fields[text])
    const writer = Number(row.dirty ?? userId)
    const note = await changeRow(this.manager, Entity, String(row.id ?? row.api_id), fields, writer, {
      alwaysStamped: true,
    })
    await this.makeNewest(note!, new Entity(newest))
  }

  /** The clock of the device that wrote the newest so far may be ahead. */
  private async makeNewest(note: CmSceneNote, { last_updated_time: newest }: CmSceneNote) {
    if (!newest || newest.isBefore(note.last_updated_time)) return
    note.last_updated_time = newest.add(1, 'millisecond')
    await this.manager.save(note)
  }

  /** All that are on the same as this one. */
  private notes({ Entity, place }: NoteTable, note: object) {
    const values = place.map((column) => [column, (note as CmSceneNote)[column]])
    return this.manager.db
      .selectFrom(Entity.table as 'cm_scene_notes')
      .selectAll()
      .where((eb) => eb.and(Object.fromEntries(values)))
  }
}
