import type { Sqlite3Static } from '@sqlite.org/sqlite-wasm'
import wasmFile from '@sqlite.org/sqlite-wasm/sqlite3.wasm'
import '../../../node_modules/@sqlite.org/sqlite-wasm/sqlite-wasm/jswasm/sqlite3.js'
import packagedDatabase from '../../../www/mlw-mobile.db'
import type { SqlValue, Statement } from './sqliteTypes'
import { WasmDatabase } from './sqliteWasm'

/**
 * SQLite of the browser, with one database file: the worker has the file's name. Only in a worker can stored files be
 * read and written without waiting.
 */
const fileName = self.name
const path = `/${fileName}`
const starting = start()
let database: WasmDatabase

const calls = {
  async open() {
    const { sqlite3, storage } = await starting
    // The storage names the file when all is written, so a crash leaves no half database.
    if (!storage.getFileNames().includes(path)) await storage.importDb(path, await download(packagedDatabase))
    const file = new storage.OpfsSAHPoolDb(path)
    // No other page can have the file, and without looking for one each read is six times faster.
    file.exec('PRAGMA locking_mode = EXCLUSIVE')
    database = new WasmDatabase(sqlite3, file)
  },
  run: (sql: string, parameters?: readonly SqlValue[]) => database.run(sql, parameters),
  batch: (statements: readonly Statement[]) => database.batch(statements),
  close: () => database.close(),
  async deleteFile() {
    const { storage } = await starting
    for (const name of storage.getFileNames()) storage.unlink(name)
  },
}

export type Calls = typeof calls
export type Request = { id: number; call: keyof Calls; parameters: unknown[] }
export type Reply = { id: number; result?: unknown; error?: string } | 'waiting'

addEventListener('message', async ({ data: { id, call, parameters } }: MessageEvent<Request>) => {
  try {
    reply({ id, result: await (calls[call] as (...all: unknown[]) => unknown)(...parameters) })
  } catch (error) {
    reply({ id, error: (error as Error).message })
  }
})

function reply(message: Reply) {
  postMessage(message)
}

async function start() {
  const [sqlite3] = await Promise.all([loadEngine(), takeLock().then(waitForFiles)])
  const storage = await sqlite3.installOpfsSAHPoolVfs({ directory: fileName })
  return { sqlite3, storage }
}

declare const sqlite3InitModule: (options: object) => Promise<Sqlite3Static>

async function loadEngine(): Promise<Sqlite3Static> {
  const module = await WebAssembly.compileStreaming(fetch(wasmFile))
  // It warns of another way to store files, which this page doesn't use.
  Object.assign(globalThis, { sqlite3ApiConfig: { warn() {} } })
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

/** The files of a page that was just closed take a moment to be free. */
async function waitForFiles() {
  let folder = await navigator.storage.getDirectory()
  for (const name of [fileName, '.opaque']) folder = await folder.getDirectoryHandle(name, { create: true })
  for await (const file of folder.values()) {
    for (let attempt = 1; !(await isFree(file as FileSystemFileHandle)) && attempt < 100; attempt++) {
      await new Promise((resolve) => setTimeout(resolve, 50))
    }
  }
}

async function isFree(file: FileSystemFileHandle) {
  try {
    const handle = await file.createSyncAccessHandle()
    handle.close()
    return true
  } catch {
    return false
  }
}

async function download(address: string | number): Promise<Uint8Array<ArrayBuffer>> {
  const response = await fetch(String(address))
  if (!response.ok) throw new Error(`The server answered ${response.status} for ${address}`)
  return new Uint8Array(await response.arrayBuffer())
}

// When the library can't open its files, it deletes them all.
const folders = FileSystemDirectoryHandle.prototype
const { removeEntry } = folders
folders.removeEntry = function (name, options) {
  if (options?.recursive) return Promise.reject(new Error(`${name} is kept`))
  return removeEntry.call(this, name, options)
}
