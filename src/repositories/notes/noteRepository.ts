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
} from '../../entities/departments/notes'
import { addRow, changeRow, findRow } from '../rows'

/** Each department keeps its notes on a kind of thing in a table of its own. */
const NOTES = {
  scene: { CM: CmSceneNote, HA: HaSceneNote, MU: MuSceneNote, PR: PrSceneNote },
  character: { CM: CmEpisodicCharacter, HA: HaEpisodicCharacter, MU: MuEpisodicCharacter, PR: PrEpisodicCharacter },
  actor: { CM: CmEpisodicActor, HA: HaEpisodicActor, MU: MuEpisodicActor, PR: PrEpisodicActor },
}
const THING_COLUMNS = { scene: 'scene_id', character: 'episodic_character_id', actor: 'episodic_actor_id' }
export const TEXT_COLUMNS = { CM: 'cm_note', HA: 'h_note', MU: 'm_note', PR: 'pr_note' }

type Kind = keyof typeof NOTES
/** Set decoration has notes on sets alone. */
export type NotingDepartment = keyof typeof TEXT_COLUMNS
type Note<K extends Kind, D extends NotingDepartment> = InstanceType<(typeof NOTES)[K][D]>
type Fields<K extends Kind, D extends NotingDepartment> = ConstructorParameters<(typeof NOTES)[K][D]>[0]

export const hasNotes = (department: DepartmentAbbrev): department is NotingDepartment => department in TEXT_COLUMNS

const filledIn = (row: object) => Object.fromEntries(Object.entries(row).filter(([, value]) => value))

/** What a text has beyond another one. */
function leaveOutLines(other: string, text: string): string {
  const known = new Set(other.split('\n').map((line) => line.trim()))
  const isNew = (line: string) => !line.trim() || !known.has(line.trim())
  return text.split('\n').filter(isNew).join('\n').trimStart()
}

/** A line that both have stands there once. */
const joinTexts = (first: string, second: string) => [first, leaveOutLines(first, second)].filter(Boolean).join('\n')

export class NoteRepository {
  constructor(readonly manager: EntityManager) {}

  /** The latest notes of those departments that have any. */
  async getNewest<K extends Kind>(kind: K, thingId: number, departments: readonly DepartmentAbbrev[]) {
    const noting = departments.filter(hasNotes)
    const found = await sqlBatch(
      this.manager,
      noting.map((department) => this.notes(kind, department, thingId).orderBy('last_updated_time', 'desc').limit(1)),
    )
    const entries = noting.flatMap((department, index) =>
      found[index]!.map((row) => [department, new NOTES[kind][department](row)]),
    )
    return Object.fromEntries(entries) as { [D in NotingDepartment]?: Note<K, D> }
  }

  /**
   * Two devices may each have made a row before they knew of the other's. All are kept alike; only of a scene's notes the
   * one that was left alone for longest is written, and is the newest by that. Lines that others have added to the text
   * since the `former` one stay.
   */
  async save<K extends Kind, D extends NotingDepartment>(
    kind: K,
    department: D,
    thingId: number,
    fields: Fields<K, D>,
    userId: number,
    former?: string,
  ): Promise<void> {
    const Entity = NOTES[kind][department] as typeof CmSceneNote
    const column = TEXT_COLUMNS[department] as 'cm_note'
    const rows = await this.notes(kind, department, thingId).orderBy('last_updated_time').execute()
    const newest = rows.at(-1)
    const added = former === undefined ? '' : leaveOutLines(former, newest?.[column] ?? '')
    const typed = (fields as CmSceneNote)[column] ?? ''
    const values = added ? { ...fields, [column]: joinTexts(added, typed) } : fields
    const isOneOfSeveral = kind === 'scene' && rows.length > 1
    for (const { id, api_id } of isOneOfSeveral ? rows.slice(0, 1) : rows) {
      const note = await changeRow(this.manager, Entity, id ?? api_id!, values!, userId, {
        alwaysStamped: isOneOfSeveral,
      })
      if (isOneOfSeveral) await this.makeNewest(note!, new Entity(newest))
    }
    if (rows.length === 0) {
      await addRow(this.manager, Entity, { ...fields, [THING_COLUMNS[kind]]: thingId }, userId)
    }
  }

  /**
   * Two people may each have begun the notes on a thing before they knew of each other's. Only one row would be shown, and
   * the other replaced unread: so the second to reach the server takes in the first. `listNew` gives the local ids of the
   * rows of a table that the server has just got from the user.
   */
  async joinFirst(userId: number, listNew: (table: string) => readonly string[]): Promise<void> {
    for (const kind of Object.keys(NOTES) as Kind[]) {
      for (const department of Object.keys(TEXT_COLUMNS) as NotingDepartment[]) {
        for (const id of listNew(NOTES[kind][department].table)) await this.joinOther(kind, department, id, userId)
      }
    }
  }

  private async joinOther(kind: Kind, department: NotingDepartment, id: string, userId: number) {
    const Entity = NOTES[kind][department] as typeof CmSceneNote
    const note = await findRow(this.manager, Entity, id)
    if (!note) return
    const thingId = note[THING_COLUMNS[kind] as 'scene_id']!
    const known = await this.notes(kind, department, thingId).orderBy('last_updated_time', 'desc').execute()
    // What the server hasn't got yet is joined when it is sent.
    const other = known.find((row) => row.id !== id && row.api_id)
    if (!other) return
    const column = TEXT_COLUMNS[department] as 'cm_note'
    const text = joinTexts(other[column] ?? '', note[column] ?? '')
    const fields = { ...filledIn(other), ...filledIn(note), [column]: text }
    const joined = await changeRow(this.manager, Entity, id, fields, userId, { alwaysStamped: true })
    await this.makeNewest(joined!, new Entity(known[0]))
  }

  /** The clock of the device that wrote the newest so far may be ahead. */
  private async makeNewest(note: CmSceneNote, { last_updated_time: newest }: CmSceneNote) {
    if (!newest || newest.isBefore(note.last_updated_time)) return
    note.last_updated_time = newest.add(1, 'millisecond')
    await this.manager.save(note)
  }

  /** The compiler takes every table for that of the costume notes on scenes. */
  private notes(kind: Kind, department: NotingDepartment, thingId: number) {
    return this.manager.db
      .selectFrom(NOTES[kind][department].table as 'cm_scene_notes')
      .selectAll()
      .where(THING_COLUMNS[kind] as 'scene_id', '=', thingId)
  }
}
