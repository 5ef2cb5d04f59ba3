import type { EncodingJob } from './imageWorker'

let worker: Worker | undefined

function loadWorker(): Worker {
  const loading = new Worker(new URL('./imageWorker', window.location.href))
  // The next call begins afresh.
  loading.addEventListener('error', () => (worker = undefined))
  return loading
}

// With the page: after its next two updates the file is gone.
worker = loadWorker()

/** For the browser alone. */
export async function encodeImage(job: EncodingJob): Promise<Blob> {
  const encoder = (worker ??= loadWorker())
  const { port1, port2 } = new MessageChannel()
  const end = new AbortController()
  try {
    return await new Promise<Blob>((resolve, reject) => {
      port1.onmessage = ({ data }: MessageEvent<Blob | string>) =>
        typeof data === 'string' ? reject(new Error(data)) : resolve(data)
      const fail = ({ message }: ErrorEvent) => reject(new Error(message || "The image encoder can't be loaded"))
      encoder.addEventListener('error', fail, { signal: end.signal })
      encoder.postMessage(job, job.image instanceof ImageBitmap ? [port2, job.image] : [port2])
    })
  } finally {
    end.abort()
    port1.close()
  }
}
