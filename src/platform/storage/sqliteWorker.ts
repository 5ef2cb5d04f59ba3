import type { Sqlite3Static } from '@sqlite.org/sqlite-wasm'
import wasmFile from '@sqlite.org/sqlite-wasm/sqlite3.wasm'
import '../../../node_modules/@sqlite.org/sqlite-wasm/sqlite-wasm/jswasm/sqlite3.js'
import packagedDatabase from '../../../www/mlw-mobile.db'
import { namesOf, nextName, type SqlValue, type Statement } from './sqliteTypes'
import { WasmDatabase } from './sqliteWasm'
import { prepareFiles } from './sqliteWorkerFiles'

/**
 * SQLite of the browser, with one database file: the worker has the file's name. Only in a worker can stored files be
 * read and written without waiting.
 */
const fileName = self.name
const starting = start()
let database: WasmDatabase
let hasRoom = true
/** In the words of the library, which counts what was written, and by the browser's name for it. */
const NO_ROOM = /write\(\) failure|bytes but wrote|quota/i

const calls = {
  async open() {
    const { sqlite3, storage } = await starting
    const path = pathsIn(storage).at(-1)!
    if (!storage.getFileNames().includes(path)) await copyPackagedDatabase(storage, path)
    const file = new storage.OpfsSAHPoolDb(path)
    // No other page can have the file, and without looking for one each read is six times faster.
    file.exec('PRAGMA locking_mode = EXCLUSIVE')
    database = new WasmDatabase(sqlite3, file)
  },
  run: (sql: string, parameters?: readonly SqlValue[]) => database.run(sql, parameters),
  batch: (statements: readonly Statement[]) => database.batch(statements),
  close: () => database.close(),
  async setAside() {
    const { storage } = await starting
    // The storage has room for a few files only.
    await storage.addCapacity(1)
    await copyPackagedDatabase(storage, nextName(pathsIn(storage)))
  },
  async deleteFile() {
    const { storage } = await starting
    for (const name of storage.getFileNames()) storage.unlink(name)
  },
}

export type Calls = typeof calls
export type Request = { id: number; call: keyof Calls; parameters: unknown[] }
export type Reply = { id: number; result?: unknown; error?: string } | 'waiting'

addEventListener('message', async ({ data: { id, call, parameters } }: MessageEvent<Request>) => {
  hasRoom = true
  try {
    reply({ id, result: await (calls[call] as (...all: unknown[]) => unknown)(...parameters) })
  } catch (error) {
    // On phones SQLite says so. Here it hears of no reason, and calls it a "disk I/O error".
    const isFull = !hasRoom || NO_ROOM.test(String(error))
    reply({ id, error: isFull ? 'database or disk is full' : (error as Error).message })
  }
})

function reply(message: Reply) {
  postMessage(message)
}

async function start() {
  const [sqlite3] = await Promise.all([loadEngine(), takeLock().then(() => prepareFiles(fileName))])
  const storage = await sqlite3.installOpfsSAHPoolVfs({ directory: fileName })
  return { sqlite3, storage }
}

type Storage = Awaited<ReturnType<typeof start>>['storage']

const pathsIn = (storage: Storage) => namesOf(`/${fileName}`, (path) => storage.getFileNames().includes(path))

/** The storage names the file when all is written, so a crash leaves no half database. */
async function copyPackagedDatabase(storage: Storage, path: string) {
  await storage.importDb(path, await download(packagedDatabase))
}

declare const sqlite3InitModule: (options: object) => Promise<Sqlite3Static>

async function loadEngine(): Promise<Sqlite3Static> {
  const module = await WebAssembly.compileStreaming(fetch(wasmFile))
  Object.assign(globalThis, {
    sqlite3ApiConfig: {
      // It warns of another way to store files, which this page doesn't use.
      warn() {},
      // Nobody else is told why a file can't be written.
      error(_source: string, reason?: Error) {
        if (NO_ROOM.test(String(reason))) hasRoom = false
      },
    },
  })
  return sqlite3InitModule({
    // The library would look for the file beside the page.
    instantiateWasm(imports: WebAssembly.Imports, done: (instance: WebAssembly.Instance) => void) {
      void WebAssembly.instantiate(module, imports).then(done)
      return {}
    },
  })
}

/** Other pages wait until this one is closed, for it keeps the files open. */
function takeLock() {
  return new Promise<void>((resolve) => {
    const hold = () => {
      resolve()
      return new Promise<never>(() => {})
    }
    void navigator.locks.request(fileName, { ifAvailable: true }, (free) => {
      if (free) return hold()
      reply('waiting')
      void navigator.locks.request(fileName, hold)
    })
  })
}

async function download(address: string | number): Promise<Uint8Array<ArrayBuffer>> {
  const response = await fetch(String(address))
  if (!response.ok) throw new Error(`The server answered ${response.status} for ${address}`)
  return new Uint8Array(await response.arrayBuffer())
}
