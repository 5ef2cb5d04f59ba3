import type { Sqlite3Static } from '@sqlite.org/sqlite-wasm'
import wasmFile from '@sqlite.org/sqlite-wasm/sqlite3.wasm'
import '../../node_modules/@sqlite.org/sqlite-wasm/sqlite-wasm/jswasm/sqlite3.js'
import packagedDatabase from '../../www/mlw-mobile.db'
import type { SqlValue, Statement } from './sqliteTypes'
import { WasmDatabase } from './sqliteWasm'

/** SQLite of the browser. It runs in a worker, for only there can stored files be read and written at once. */
export type Calls = typeof calls
export type Request = { id: number; call: keyof Calls; parameters: unknown[] }
export type Reply = { id: number; result?: unknown; error?: string } | 'waiting'

type Storage = Awaited<ReturnType<Sqlite3Static['installOpfsSAHPoolVfs']>>

const databases = new Map<string, WasmDatabase>()

const calls = {
  async open(fileName: string) {
    const [sqlite3, storage] = await Promise.all([engine(), storageOf(fileName)])
    const path = `/${fileName}`
    // The storage names the file when all is written, so a crash leaves no half database.
    if (!storage.getFileNames().includes(path)) storage.importDb(path, await download(packagedDatabase))
    databases.set(fileName, new WasmDatabase(sqlite3, new storage.OpfsSAHPoolDb(path)))
  },
  run: (fileName: string, sql: string, parameters?: readonly SqlValue[]) =>
    databases.get(fileName)!.run(sql, parameters),
  batch: (fileName: string, statements: readonly Statement[]) => databases.get(fileName)!.batch(statements),
  close(fileName: string) {
    databases.get(fileName)!.close()
    databases.delete(fileName)
  },
  async deleteFile(fileName: string) {
    const storage = await storageOf(fileName)
    storage.unlink(`/${fileName}`)
  },
}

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

/** Remembers what was made, so that it is made once, but not a failure: the next call tries again. */
function once<T>(make: (name: string) => Promise<T>) {
  const made = new Map<string, Promise<T>>()
  return (name = '') => {
    const known = made.get(name) ?? make(name)
    made.set(name, known)
    known.catch(() => made.delete(name))
    return known
  }
}

const engine = once(async (): Promise<Sqlite3Static> => {
  const { sqlite3InitModule } = globalThis as unknown as { sqlite3InitModule: (options: object) => Promise<Sqlite3Static> }
  const file = await download(wasmFile)
  return sqlite3InitModule({
    // The library would look for the file beside the page.
    instantiateWasm(imports: WebAssembly.Imports, done: (instance: WebAssembly.Instance) => void) {
      void WebAssembly.instantiate(file, imports).then(({ instance }) => done(instance))
      return {}
    },
  })
})

/** The page keeps the lock as long as it lives, for it also keeps the files open. */
const lock = once(
  (fileName) =>
    new Promise<void>((resolve) => {
      const hold = () => {
        resolve()
        return new Promise<never>(() => {})
      }
      void navigator.locks.request(fileName, { ifAvailable: true }, (free) => {
        if (free) return hold()
        reply('waiting')
        void navigator.locks.request(fileName, hold)
      })
    }),
)

const storageOf = once(async (fileName): Promise<Storage> => {
  await lock(fileName)
  const sqlite3 = await engine()
  for (let attempt = 1; ; attempt++) {
    try {
      return await sqlite3.installOpfsSAHPoolVfs({ name: `${fileName} ${attempt}`, directory: fileName })
    } catch (error) {
      // The files of a page that was just closed take a moment to be free.
      if ((error as Error).name !== 'NoModificationAllowedError' || attempt === 50) throw error
      await new Promise((resolve) => setTimeout(resolve, 100))
    }
  }
})

async function download(address: string | number): Promise<Uint8Array<ArrayBuffer>> {
  const response = await fetch(String(address))
  if (!response.ok) throw new Error(`The server answered ${response.status} for ${address}`)
  return new Uint8Array(await response.arrayBuffer())
}

// After a failed start the library deletes the folder with all data in it.
const folders = FileSystemDirectoryHandle.prototype
const { removeEntry } = folders
folders.removeEntry = function (name, options) {
  if (options?.recursive) return Promise.reject(new Error(`${name} is kept`))
  return removeEntry.call(this, name, options)
}
