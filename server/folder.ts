import {
  appendFileSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  truncateSync,
  writeFileSync,
} from 'node:fs'
import { join } from 'node:path'
import { TYPES_BY_CLASS_NAME } from '../src/entities/exchangedTypes'
import type { State } from './state'
import type { Thing } from './store'

/**
 * Keeps the state of a server, which may be killed at any moment. Each save adds a line with what has changed, and
 * counts once the line has its end. The last state of a thing is the valid one.
 */
export class Folder {
  private readonly saves: string
  private readonly sessions: string
  private readonly pictures: string
  private readonly draft: string
  /** of all whole saves, in bytes */
  private length = 0
  private savedUntil = 0

  constructor(path: string, isNew = false) {
    this.saves = join(path, 'saves.jsonl')
    this.sessions = join(path, 'sessions')
    this.pictures = join(path, 'pictures')
    this.draft = join(path, 'draft')
    const former = isNew ? [this.saves, this.sessions, this.pictures] : []
    for (const name of former) rmSync(name, { recursive: true, force: true })
    mkdirSync(this.pictures, { recursive: true })
    appendFileSync(this.saves, '')
  }

  /** False when nothing was kept yet. */
  load({ clock, files, sessions, store }: State): boolean {
    const saves = readFileSync(this.saves)
    this.length = saves.lastIndexOf('\n') + 1
    if (this.length === 0) return false
    for (const line of saves.toString('utf8', 0, this.length - 1).split('\n')) {
      const { time, things } = JSON.parse(line) as Save
      for (const { className, row, changed, localId, ...rest } of things) {
        const type = TYPES_BY_CLASS_NAME.get(className)!
        const thing = store.get(type, row.id) ?? store.create(type, localId, row.id)
        Object.assign(thing, rest)
        store.save(thing, row, changed)
      }
      clock.last = time
    }
    for (const id of readdirSync(this.pictures)) files.set(Number(id), readFileSync(join(this.pictures, id)))
    if (existsSync(this.sessions)) sessions.list = JSON.parse(readFileSync(this.sessions, 'utf8'))
    this.savedUntil = clock.last
    return true
  }

  save({ clock, files, sessions, store }: State) {
    this.replace(this.sessions, JSON.stringify(sessions.list))
    if (clock.last === this.savedUntil) return
    const changed = store.listChangedAfter(this.savedUntil)
    for (const { type, row } of changed) {
      const file = type.className === 'Pictures' && files.get(row.id)
      if (file) this.replace(join(this.pictures, String(row.id)), file)
    }
    this.add({ time: clock.last, things: changed.map(describe) })
    this.savedUntil = clock.last
  }

  private add(save: Save) {
    const line = Buffer.from(`${JSON.stringify(save)}\n`)
    // There may be a piece of a save that was never finished.
    truncateSync(this.saves, this.length)
    appendFileSync(this.saves, line)
    this.length += line.length
  }

  /** The file is the former or the new one, and never a piece. */
  private replace(path: string, content: string | Uint8Array) {
    writeFileSync(this.draft, content)
    renameSync(this.draft, path)
  }
}

interface Save {
  /** of the last exchange: devices ask for what is newer */
  time: number
  things: ReturnType<typeof describe>[]
}

const describe = ({ type, ...thing }: Thing) => ({ className: type.className, ...thing })
