import { appendFileSync, existsSync, mkdirSync, readdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { TYPES_BY_CLASS_NAME } from '../src/entities/exchangedTypes'
import type { State } from './state'
import type { Thing } from './store'

/** Keeps the state of a server. Each change adds a line to the rows: the last line of a thing counts. */
export class Folder {
  private readonly rows: string
  private readonly sessions: string
  private readonly pictures: string
  private savedUntil = 0

  constructor(path: string) {
    this.rows = join(path, 'rows.jsonl')
    this.sessions = join(path, 'sessions.json')
    this.pictures = join(path, 'pictures')
    mkdirSync(this.pictures, { recursive: true })
  }

  /** False when nothing was kept yet. */
  load({ clock, files, sessions, store }: State): boolean {
    if (!existsSync(this.rows)) return false
    for (const line of readFileSync(this.rows, 'utf8').trimEnd().split('\n')) {
      const { className, row, changed, localId, ...rest } = JSON.parse(line) as ReturnType<typeof lineOf>
      const type = TYPES_BY_CLASS_NAME.get(className)!
      const thing = store.get(type, row.id) ?? store.create(type, localId, row.id)
      Object.assign(thing, rest)
      store.save(thing, row, changed)
      clock.last = Math.max(clock.last, changed)
    }
    for (const id of readdirSync(this.pictures)) files.set(Number(id), readFileSync(join(this.pictures, id)))
    sessions.list = JSON.parse(readFileSync(this.sessions, 'utf8'))
    this.savedUntil = clock.last
    return true
  }

  save({ clock, files, sessions, store }: State) {
    const changed = store.listChangedAfter(this.savedUntil)
    for (const { type, row } of changed) {
      const file = type.className === 'Pictures' && files.get(row.id)
      if (file) writeFileSync(join(this.pictures, String(row.id)), file)
    }
    appendFileSync(this.rows, changed.map((thing) => `${JSON.stringify(lineOf(thing))}\n`).join(''))
    // The server may be stopped at any moment, and must find a whole file then.
    writeFileSync(`${this.sessions}.new`, JSON.stringify(sessions.list))
    renameSync(`${this.sessions}.new`, this.sessions)
    this.savedUntil = clock.last
  }
}

const lineOf = ({ type, ...thing }: Thing) => ({ className: type.className, ...thing })
