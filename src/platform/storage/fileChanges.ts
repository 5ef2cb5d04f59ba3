type Listener = (path: string) => void

const listeners = new Set<Listener>()

/** Tells the path of whatever was written, moved or deleted, until the function that it gives is called. */
export function onFileChange(listener: Listener): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

export function tellFileChange(path: string) {
  for (const listener of listeners) listener(path)
}
