type Listener = (path: string) => void

const listeners = new Set<Listener>()

/** Calls `listener` with the path of each file that is written, moved or deleted, until the returned function is called. */
export function onFileChange(listener: Listener): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

export function tellFileChange(path: string) {
  for (const listener of listeners) listener(path)
}
