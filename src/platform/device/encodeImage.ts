import type { EncodingJob } from './imageWorker'

let worker: Worker | undefined

/** For the browser alone. */
export async function encodeImage(job: EncodingJob): Promise<Blob> {
  worker ??= new Worker(new URL('./imageWorker', window.location.href))
  const encoder = worker
  const { port1, port2 } = new MessageChannel()
  const end = new AbortController()
  try {
    return await new Promise<Blob>((resolve, reject) => {
      port1.onmessage = ({ data }: MessageEvent<Blob | string>) =>
        typeof data === 'string' ? reject(new Error(data)) : resolve(data)
      const fail = ({ message }: ErrorEvent) => {
        // The next call begins afresh.
        worker = undefined
        reject(new Error(message || "The image encoder can't be loaded"))
      }
      encoder.addEventListener('error', fail, { signal: end.signal })
      encoder.postMessage(job, job.image instanceof ImageBitmap ? [port2, job.image] : [port2])
    })
  } finally {
    end.abort()
    port1.close()
  }
}
