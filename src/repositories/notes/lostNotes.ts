import { type EntityManager, getManager, sqlBatch, startTransaction } from '../../database'
import { hairFields, makeupFields } from '../../entities/departments/looks'
import type { SqlRow, Statement } from '../../platform/storage/sqliteTypes'
import { joined } from '../../text/joined'
import { lookTablesOf } from '../sql/lookTables'
import { NOTE_TABLES } from './noteRepository'
import { holdsText, joinTexts } from '../../text/noteTexts'
import { type NotedThing, readThingName } from './things'

// A sync deletes rows in which notes may have been written since the last one. Their author can read and copy them here.

export interface LostNote {
  /** The name of what it was on. */
  thing: string
  note: string
}

export async function getLostNotes(userId: number): Promise<LostNote[]> {
  const rows = await (
    await getManager()
  ).query('SELECT thing, note FROM lost_notes WHERE user_id = ? ORDER BY thing', [userId])
  return rows as unknown as LostNote[]
}

/** Who goes on typing there loses more of the same note. */
async function addLostNote(manager: EntityManager, userId: number, { thing, note }: LostNote): Promise<void> {
  const [former] = await manager.query('SELECT note FROM lost_notes WHERE user_id = ? AND thing = ?', [userId, thing])
  const all = former ? joinTexts(former.note as string, note) : note
  await manager.query('INSERT OR REPLACE INTO lost_notes VALUES (?, ?, ?)', [userId, thing, all])
}

export const keepLostNote = (userId: number, note: LostNote) =>
  startTransaction((manager) => addLostNote(manager, userId, note))

/** The user has read them. What has been added since stays. */
export const forgetLostNotes = (userId: number, notes: readonly LostNote[]) =>
  startTransaction((manager) =>
    manager.batch(
      notes.map(({ thing, note }): Statement => [
        'DELETE FROM lost_notes WHERE user_id = ? AND thing = ? AND note = ?',
        [userId, thing, note],
      ]),
    ),
  )

interface NoteTable {
  table: string
  texts: readonly string[]
  kind: NotedThing
  /** The column with the id of what the note is on. */
  id: string
  department?: string
}

const KINDS: Record<string, NotedThing> = {
  scene_id: 'scene',
  episodic_character_id: 'character',
  episodic_actor_id: 'actor',
  set_id: 'set',
}

/** What hair and makeup note on a look besides its description. */
const LOOK_FIELDS = { CM: [], HA: Object.keys(hairFields), MU: Object.keys(makeupFields) }

const TABLES: readonly NoteTable[] = [
  { table: 'scenes', texts: ['description'], kind: 'scene', id: 'api_id' },
  { table: 'episodic_characters', texts: ['description'], kind: 'character', id: 'api_id' },
  { table: 'episodic_actors', texts: ['fitting_note'], kind: 'actor', id: 'api_id' },
  { table: 'pictures', texts: ['description'], kind: 'photo', id: 'id' },
  { table: 'prop_scenes', texts: ['description'], kind: 'used', id: 'id' },
  { table: 'episodic_items', texts: ['description', 'quantity_notes', 'disposition_notes'], kind: 'item', id: 'id' },
  { table: 'episodic_props', texts: ['description', 'quantity_notes', 'disposition_notes'], kind: 'prop', id: 'id' },
  { table: 'set_pieces', texts: ['description', 'disposition_notes'], kind: 'piece', id: 'id' },
  ...(['CM', 'HA', 'MU'] as const).flatMap((department): NoteTable[] => {
    const { changes, scenes, description: text } = lookTablesOf(department)
    return [
      { table: changes, texts: [text, ...LOOK_FIELDS[department]], kind: 'look', id: 'id', department },
      { table: scenes, texts: [text], kind: 'worn', id: 'id', department },
    ]
  }),
  ...NOTE_TABLES.map(({ Entity, place: [id], text }) => ({
    table: Entity.table,
    texts: [text],
    kind: KINDS[id!]!,
    id: id!,
  })),
]

interface UnsentNote extends LostNote, Pick<NoteTable, 'table' | 'texts'> {
  id: string | null
  api_id: number | null
  userId: number
}

const textIn = (row: SqlRow, texts: readonly string[]) => joined('\n', ...texts.map((column) => row[column]))

/** The notes that a sync sends, and those that are written meanwhile. */
export class UnsentNotes {
  private notes: readonly UnsentNote[] = []

  /** Does work that may delete their rows, or bring these back as they were before, and keeps what goes with that. */
  async keepDuring<T>(manager: EntityManager, work: () => Promise<T>): Promise<T> {
    // What the user has changed or deleted since is no loss.
    const [known] = await divide(manager, this.notes)
    const notes = [...known, ...(await readUnsent(manager))]
    const result = await work()
    const [here, lost] = await divide(manager, notes)
    for (const note of lost) await addLostNote(manager, note.userId, note)
    this.notes = here
    return result
  }
}

async function readUnsent(manager: EntityManager): Promise<UnsentNote[]> {
  const lists = await sqlBatch(
    manager,
    TABLES.map(({ table, texts, id }): Statement => [
      `SELECT id, api_id, dirty AS userId, ${id} AS thingId, ${texts.join()} FROM ${table} WHERE dirty IS NOT NULL`,
      [],
    ]),
  )
  const notes: UnsentNote[] = []
  for (const [index, { table, texts, kind, department }] of TABLES.entries()) {
    for (const { thingId, ...row } of lists[index]!) {
      const note = textIn(row, texts)
      if (!note) continue
      const thing = thingId && (await readThingName(manager, kind, thingId as string | number, department))
      notes.push({ ...(row as unknown as UnsentNote), table, texts, note, thing: thing || '' })
    }
  }
  return notes
}

/** Those that their rows say, and the others. */
async function divide(manager: EntityManager, notes: readonly UnsentNote[]): Promise<[UnsentNote[], UnsentNote[]]> {
  const found = await sqlBatch(
    manager,
    notes.map(({ table, texts, id, api_id }): Statement => [
      `SELECT ${texts.join()} FROM ${table} WHERE id = ? OR api_id = ?`,
      [id, api_id],
    ]),
  )
  const isHere = ({ note, texts }: UnsentNote, index: number) =>
    found[index]!.some((row) => holdsText(textIn(row, texts), note))
  return [notes.filter(isHere), notes.filter((note, index) => !isHere(note, index))]
}
