import {
  appendFileSync,
  closeSync,
  existsSync,
  mkdirSync,
  openSync,
  readdirSync,
  readFileSync,
  readSync,
  renameSync,
  rmSync,
  statSync,
  truncateSync,
  writeFileSync,
} from 'node:fs'
import { join } from 'node:path'
import type { State } from './state'
import type { Store, Thing } from './store'
import { typeOf } from './tables'

/**
 * Keeps the state of a server, which may be killed at any moment. Each save adds lines with what has changed, and counts
 * once the last of them has its end. The last state of a thing is the valid one: the next start keeps no other.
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
    let save: Line[] = []
    for (const text of readLines(this.saves)) {
      const line = JSON.parse(text) as Line
      save.push(line)
      if (!line.time) continue
      for (const { things } of save) for (const thing of things) restore(store, thing)
      save = []
      clock.last = line.time
    }
    if (clock.last === 0) return false
    for (const id of readdirSync(this.pictures)) {
      const photo = store.get(typeOf('Pictures'), id)
      if (photo && !photo.deleted) files.set(photo.row.id, readFileSync(this.pathOf(id)))
      // The server was killed before it had deleted the file.
      else rmSync(this.pathOf(id))
    }
    if (existsSync(this.sessions)) sessions.list = JSON.parse(readFileSync(this.sessions, 'utf8'))
    this.savedUntil = clock.last
    this.writeAnew(store)
    return true
  }

  save({ clock, files, sessions, store }: State) {
    this.replace(this.sessions, JSON.stringify(sessions.list))
    if (clock.last === this.savedUntil) return
    const changed = store.listChangedAfter(this.savedUntil)
    const photos = changed.filter(({ type }) => type.className === 'Pictures')
    for (const { row, deleted } of photos) {
      const file = !deleted && files.get(row.id)
      if (file) this.replace(this.pathOf(row.id), file)
    }
    // A save that failed may have left a piece.
    truncateSync(this.saves, this.length)
    this.length = addSave(this.saves, clock.last, changed)
    this.savedUntil = clock.last
    // Before that, a photo could come back without its file.
    for (const { row } of photos.filter(({ deleted }) => deleted)) {
      files.delete(row.id)
      rmSync(this.pathOf(row.id), { force: true })
    }
  }

  private pathOf(photoId: number | string): string {
    return join(this.pictures, String(photoId))
  }

  /** Without the former states of things. */
  private writeAnew(store: Store) {
    writeFileSync(this.draft, '')
    this.length = addSave(this.draft, this.savedUntil, store.listChangedAfter(0))
    // Else the disk might have the new name before the content.
    appendFileSync(this.draft, '', { flush: true })
    renameSync(this.draft, this.saves)
  }

  /** The file is the former or the new one, and never a piece. */
  private replace(path: string, content: string | Uint8Array) {
    writeFileSync(this.draft, content)
    renameSync(this.draft, path)
  }
}

interface Line {
  things: ReturnType<typeof describe>[]
  /** In the last line of a save: when the last exchange was. Devices ask for what is newer. */
  time?: number
}

const describe = ({ type, ...thing }: Thing) => ({ className: type.className, ...thing })

function restore(store: Store, { className, row, changed, localId, ...rest }: Line['things'][number]) {
  const type = typeOf(className)
  const thing = store.get(type, row.id) ?? store.create(type, localId, row.id)
  Object.assign(thing, rest)
  store.save(thing, row, changed)
}

/** In letters: no text can hold everything. */
const LINE_LENGTH = 1_000_000

/** Gives the length of the file. */
function addSave(path: string, time: number, things: readonly Thing[]): number {
  let texts: string[] = []
  let length = 0
  for (const thing of things) {
    const text = JSON.stringify(describe(thing))
    texts.push(text)
    length += text.length
    if (length < LINE_LENGTH) continue
    appendFileSync(path, `{"things":[${texts}]}\n`)
    texts = []
    length = 0
  }
  appendFileSync(path, `{"time":${time},"things":[${texts}]}\n`)
  return statSync(path).size
}

/** The lines that have their end, one by one. */
function* readLines(path: string): Generator<string> {
  const file = openSync(path, 'r')
  let begun: Buffer[] = []
  for (;;) {
    const piece = Buffer.alloc(LINE_LENGTH)
    let rest = piece.subarray(0, readSync(file, piece))
    if (rest.length === 0) break
    for (let end = rest.indexOf('\n'); end >= 0; end = rest.indexOf('\n')) {
      yield Buffer.concat([...begun, rest.subarray(0, end)]).toString()
      begun = []
      rest = rest.subarray(end + 1)
    }
    begun.push(rest)
  }
  closeSync(file)
}
