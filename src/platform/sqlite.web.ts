import type * as phones from './sqlite'
import type { SqliteDatabase } from './sqliteTypes'
import type { Calls, Reply, Request } from './sqliteWorker'

export const sqlite: typeof phones.sqlite = {
  async open(fileName, onWaiting) {
    void navigator.storage?.persist()
    whenWaiting = onWaiting
    await ask('open', fileName)
    return {
      run: (sql, parameters) => ask('run', fileName, sql, parameters),
      batch: (statements) => ask('batch', fileName, statements),
      close: () => ask('close', fileName),
    } satisfies SqliteDatabase
  },
  deleteFile: (fileName) => ask('deleteFile', fileName),
}

let worker: Worker | undefined
let whenWaiting = () => {}
let lastId = 0
const open = new Map<number, { resolve: (result: never) => void; reject: (error: Error) => void }>()

function ask<Name extends keyof Calls>(
  call: Name,
  ...parameters: Parameters<Calls[Name]>
): Promise<Awaited<ReturnType<Calls[Name]>>> {
  worker ??= startWorker()
  const request: Request = { id: ++lastId, call, parameters }
  worker.postMessage(request)
  return new Promise((resolve, reject) => open.set(request.id, { resolve, reject }))
}

function startWorker(): Worker {
  const worker = new Worker(new URL('./sqliteWorker', window.location.href))
  worker.addEventListener('message', ({ data }: MessageEvent<Reply>) => {
    if (data === 'waiting') return whenWaiting()
    const { resolve, reject } = open.get(data.id)!
    open.delete(data.id)
    if (data.error === undefined) resolve(data.result as never)
    else reject(new Error(data.error))
  })
  worker.addEventListener('error', stopWorker)
  return worker
}

/** Its script didn't load. The next call tries again. */
function stopWorker(event: ErrorEvent) {
  worker = undefined
  for (const { reject } of open.values()) reject(new Error(event.message || "The database engine can't be loaded"))
  open.clear()
}
