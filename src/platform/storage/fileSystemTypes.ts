/**
 * The device's files. A path is one of the two folders, "/", and the names below it; each name is taken as it is. Keep
 * paths out of stored data: the folders may lie elsewhere after an update.
 */
export interface FileSystem {
  /** What must last. */
  readonly documents: string
  /** What may be lost at any time. */
  readonly cache: string
  /** Whether there is such a file. */
  exists(path: string): Promise<boolean>
  /** In bytes; 0 when there is no such file. */
  size(path: string): Promise<number>
  /** Makes the folder, and those above it, when missing. */
  makeFolder(path: string): Promise<void>
  /** Names of the files in a folder; none when there is no such folder. */
  list(folder: string): Promise<string[]>
  /** The file's bytes in pieces, each read when it is asked for. */
  readChunks(path: string, chunkSize: number): AsyncGenerator<Uint8Array>
  /**
   * Writes the bytes, or the pieces as they come, in place of what the file held. The folder must be there. After a
   * failure the file may be empty, incomplete or what it was.
   */
  write(path: string, content: Uint8Array | AsyncIterable<Uint8Array>): Promise<void>
  /** Moves a file, also over one that is there already. */
  move(from: string, to: string): Promise<void>
  /** Deletes a file, or a folder with all it holds. Nothing happens when it is missing. */
  delete(path: string): Promise<void>
  /** By this address images, and libraries that read files, find the file. It holds until the file changes. */
  getAddress(path: string): Promise<string>
}
