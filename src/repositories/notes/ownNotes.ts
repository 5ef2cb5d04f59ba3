import type { EntityManager } from '../../database'
import type { SqlRow, SqlValue } from '../../platform/storage/sqliteTypes'
import { countLines, holdsText, replacePart, withAdded } from '../../text/noteTexts'

/**
 * What somebody has written in a note that they have begun, while colleagues join it with theirs. Their devices may have got
 * an older text, and bring it back: the present one takes its place.
 */
export class OwnNote {
  private constructor(
    private readonly manager: EntityManager,
    readonly row: SqlRow,
    private readonly texts: readonly SqlRow[],
  ) {}

  /** The one of these notes that was begun here. Once it has been changed elsewhere, all that it says counts as its own text. */
  static async find(manager: EntityManager, notes: readonly SqlRow[], column: string): Promise<OwnNote | undefined> {
    for (const row of notes) {
      const texts = await manager.query('SELECT rowid, * FROM own_notes WHERE note_id = ? ORDER BY rowid', [row.id!])
      if (texts.length === 0) continue
      const text = String(row[column] ?? '')
      if (String(texts.at(-1)!.whole).trim() === text.trim()) return new OwnNote(manager, row, texts)
      await manager.query('DELETE FROM own_notes WHERE note_id = ?', [row.id!])
      await manager.query('INSERT INTO own_notes VALUES (?, ?, ?, 2, 1)', [row.id!, text, text])
      return OwnNote.find(manager, [row], column)
    }
    return undefined
  }

  static begin = (manager: EntityManager, id: SqlValue, text: string, whole: string) =>
    manager.query('INSERT INTO own_notes (note_id, text, whole) VALUES (?, ?, ?)', [id, text, whole])

  get text(): string {
    return String(this.texts.at(-1)!.text)
  }

  /** Whether colleagues have it: who takes it out of the note then means it. */
  get wasRead(): boolean {
    return this.texts.some((text) => text.was_read)
  }

  async change(typed: string, whole: string, former?: string): Promise<void> {
    const { exchanges, rowid } = this.texts.at(-1)!
    const text = withAdded(typed, this.text, former)
    // Nobody can have a text that was never sent.
    if (exchanges) await OwnNote.begin(this.manager, this.row.id!, text, whole)
    else await this.manager.query('UPDATE own_notes SET text = ?, whole = ? WHERE rowid = ?', [text, whole, rowid!])
  }

  /** Others' texts have come into the note. */
  keepWhole = (whole: string) =>
    this.manager.query('UPDATE own_notes SET whole = ? WHERE rowid = ?', [whole, this.texts.at(-1)!.rowid!])

  /** The text with the own one as it is now. Undefined when it holds none that was sent. */
  async renewIn(text: string): Promise<string | undefined> {
    const known = this.findIn(text)
    if (known === undefined) return undefined
    await this.markRead()
    return replacePart(text, known, this.text)
  }

  /** Whoever sends a note gets what was sent before. */
  async markSentAsRead() {
    if (this.sent.length > 0) await this.markRead()
  }

  private async markRead() {
    if (!this.wasRead) await this.manager.query('UPDATE own_notes SET was_read = 1 WHERE note_id = ?', [this.row.id!])
  }

  /** The texts that colleagues can have. */
  private get sent(): string[] {
    return this.texts.filter(({ exchanges }) => Number(exchanges) > 1).map((own) => String(own.text))
  }

  leaveOut(text: string): string {
    const known = this.findIn(text)
    return known === undefined ? text : replacePart(text, known, '')!
  }

  /** The longest: its first lines may have been sent too. */
  private findIn(text: string): string | undefined {
    const found = this.sent.filter((own) => own.trim() && holdsText(text, own))
    return found.sort((one, other) => countLines(one) - countLines(other)).at(-1)
  }
}

/**
 * Called when the texts go to the server. What comes back then was written without them: colleagues can have them from the
 * next exchange on.
 */
export const countExchange = (manager: EntityManager) =>
  manager.query('UPDATE own_notes SET exchanges = exchanges + 1 WHERE exchanges < 2')
