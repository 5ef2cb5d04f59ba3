import { migrationList } from '../migrations/migrationList'
import { runMigrations } from '../migrations/runMigrations'
import { isDatabaseDamaged } from '../platform/reporting/appErrors'
import { captureException } from '../platform/reporting/errorReporting'
import { keyValueStorage } from '../platform/storage/keyValueStorage'
import { sqlite } from '../platform/storage/sqlite'
import { DATABASE_FILE, type SqliteDatabase, type SqlRow } from '../platform/storage/sqliteTypes'
import { Connection } from './connection'
import type { EntityManager, RepositoryClass } from './entityManager'
import { indexStatements } from './indexes'
import { withMendedSearch } from './mendedSearch'

let opened: Promise<Connection> | undefined
/** Set while the connection is being closed: whoever needs it meanwhile waits, then opens a new one. */
let closing: Promise<void> | undefined

export async function openDb(): Promise<Connection> {
  while (closing) await closing
  if (damage) throw damage
  opened ??= connect().catch((error) => {
    opened = undefined
    throw error
  })
  return opened
}

async function connect(): Promise<Connection> {
  const known = await keyValueStorage.get(DAMAGE).catch(captureException)
  if (known) throw new Error(known)
  const database = withMendedSearch(await sqlite.open(DATABASE_FILE, () => waitingListener?.()))
  try {
    await database.run('PRAGMA foreign_keys = off')
    await runMigrations(database, migrationList)
    await database.batch([['BEGIN'], ...indexStatements, ['COMMIT']])
    await database.run('PRAGMA foreign_keys = on')
    return new Connection(watched(database), () => {
      for (const listener of changeListeners) listener()
    })
  } catch (error) {
    await database.close()
    throw error
  }
}

/** Under this name the next start finds it too. */
const DAMAGE = 'databaseDamage'
let damage: Error | undefined
let damageListener: ((damage: Error) => void) | undefined

/** Called when the open database turns out to be damaged. */
export function onDatabaseDamage(listener: (damage: Error) => void) {
  damageListener = listener
}

/** A damaged file is left alone at once: what it still gives may be wrong, and must not reach the others. */
function watched({ run, batch, close }: SqliteDatabase): SqliteDatabase {
  function look(error: Error): never {
    if (isDatabaseDamaged(error) && !damage) {
      damage = error
      keyValueStorage.set(DAMAGE, error.message).catch(captureException)
      damageListener?.(error)
    }
    throw error
  }
  function pass<Answer>(answer: Answer): Answer {
    if (damage) throw damage
    return answer
  }
  return { run: (...call) => run(...call).then(pass, look), batch: (...call) => batch(...call).then(pass, look), close }
}

let waitingListener: (() => void) | undefined

/** Called when another page of the browser has the database: `openDb` goes on once that page is closed. */
export function onDatabaseWaiting(listener: () => void) {
  waitingListener = listener
}

const changeListeners = new Set<() => void>()

/** Calls the listener whenever rows may have changed. Gives what ends that. */
export function onDatabaseChange(listener: () => void): () => void {
  changeListeners.add(listener)
  return () => void changeListeners.delete(listener)
}

export async function getManager(): Promise<EntityManager> {
  return (await openDb()).manager
}

/** A repository for reading. Those that write are made on the manager of a transaction. */
export async function getCustomRepository<R>(Repository: RepositoryClass<R>): Promise<R> {
  return (await getManager()).getCustomRepository(Repository)
}

interface Task {
  /** Ends with what tells the caller. */
  run: () => Promise<() => void>
  reject: (reason: Error) => void
}
const transactions: Task[] = []
/** They go before the transactions that wait: nothing may begin on a connection that is about to close. */
const closings: Task[] = []
let busy = false

/**
 * Runs the work in a transaction of its own, after those asked for earlier. Use only the manager that it is given, do
 * one thing after another, and never wait in it for another transaction: that one starts when this one has ended.
 */
export function startTransaction<T>(work: (manager: EntityManager) => T | Promise<T>): Promise<T> {
  return enqueue(transactions, async () => (await openDb()).transaction(work))
}

export function closeDb(): Promise<void> {
  return enqueue(closings, () => whileClosing(disconnect))
}

/** Removes all data. */
export const deleteDb = () => beginAnew(sqlite.deleteFile)

/**
 * Keeps all data in a file that is used no more, and begins with an empty one. Before that, `keep` gets what the damaged one
 * still answers to a last question.
 */
export function setDbAside(question: string, keep: (rows: SqlRow[]) => Promise<void>): Promise<void> {
  return beginAnew(async (fileName) => {
    await keep(await askOnce(fileName, question).catch(() => []))
    await sqlite.setAside(fileName)
  })
}

async function askOnce(fileName: string, question: string): Promise<SqlRow[]> {
  const database = await sqlite.open(fileName, () => {})
  try {
    return (await database.run(question)).rows
  } finally {
    await database.close()
  }
}

/** Transactions that still wait were meant for the former data, so they fail. */
function beginAnew(leave: (fileName: string) => Promise<void>): Promise<void> {
  return enqueue(closings, () =>
    whileClosing(async () => {
      await disconnect()
      await leave(DATABASE_FILE)
      await keyValueStorage.remove(DAMAGE)
      damage = undefined
      for (const task of transactions.splice(0)) task.reject(new Error('The database was deleted'))
    }),
  )
}

async function whileClosing(work: () => Promise<void>): Promise<void> {
  const done = work()
  closing = done.catch(() => undefined)
  try {
    await done
  } finally {
    closing = undefined
  }
}

async function disconnect(): Promise<void> {
  const connection = await opened?.catch(() => undefined)
  opened = undefined
  await connection?.close()
}

function enqueue<T>(tasks: Task[], work: () => Promise<T>): Promise<T> {
  return new Promise<T>((resolve, reject) => {
    const run = () =>
      work().then(
        (result) => () => resolve(result),
        (error) => () => reject(error),
      )
    tasks.push({ run, reject })
    void runTasks()
  })
}

async function runTasks(): Promise<void> {
  if (busy) return
  busy = true
  for (let task = nextTask(); task; task = nextTask()) {
    const tellCaller = await task.run()
    tellCaller()
  }
  busy = false
}

function nextTask(): Task | undefined {
  return closings.shift() ?? transactions.shift()
}
