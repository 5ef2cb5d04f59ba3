/** The device's files. Paths are the platform's own: build them from the folders given here, and keep them out of stored data. */
export interface FileSystem {
  /** What must last. */
  readonly documents: string
  /** What may be lost at any time. */
  readonly cache: string
  exists(path: string): Promise<boolean>
  /** Makes the folder, and those above it, when missing. It is left out of the device's backups. */
  makeFolder(path: string): Promise<void>
  /** Names of the files in a folder; none when there is no such folder. */
  list(folder: string): Promise<string[]>
  size(path: string): Promise<number>
  /** The file's bytes in pieces, each read when it is asked for. */
  readChunks(path: string, chunkSize: number): AsyncGenerator<Uint8Array>
  write(path: string, content: Uint8Array): Promise<void>
  /** Replaces a file that is there already. */
  move(from: string, to: string): Promise<void>
  copy(from: string, to: string): Promise<void>
  /** Deletes a file or a folder with all it holds; a missing one is an error. */
  delete(path: string): Promise<void>
  /** An address by which an image can show the file. */
  getAddress(path: string): Promise<string>
}
