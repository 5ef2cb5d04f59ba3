import type { FileSystem } from '../src/platform/storage/fileSystemTypes'

/**
 * Tries what every `FileSystem` must do. The function uses nothing from outside, because browser tests run its source
 * text in the page.
 */
export async function tryFiles(fileSystem: FileSystem) {
  const folder = `${fileSystem.documents}/tried/photos`
  const file = `${folder}/a b#1%20é?.jpg`
  const bytes = (...values: number[]) => new Uint8Array(values)
  async function read(path: string, size = 100) {
    const pieces: number[][] = []
    for await (const piece of fileSystem.readChunks(path, size)) pieces.push([...piece])
    return pieces
  }
  async function* pieces() {
    yield bytes(1, 2, 3)
    yield bytes(4, 5)
  }
  const fails = (work: Promise<unknown>) =>
    work.then(
      () => false,
      () => true,
    )

  const seen: Record<string, unknown> = {}
  seen.withoutFolder = [await fileSystem.list(folder), await fails(fileSystem.write(file, bytes(1)))]
  await fileSystem.delete(file)
  await fileSystem.makeFolder(folder)
  await fileSystem.makeFolder(folder)
  seen.missing = [await fileSystem.exists(file), await fileSystem.size(file), await fails(read(file))]

  await fileSystem.write(file, pieces())
  seen.pieces = [await read(file, 2), await fileSystem.size(file)]
  await fileSystem.write(file, bytes(6))
  seen.shorter = await read(file)

  await fileSystem.write(`${fileSystem.cache}/tried`, bytes(7))
  await fileSystem.move(`${fileSystem.cache}/tried`, file)
  seen.moved = [await read(file), await fileSystem.exists(`${fileSystem.cache}/tried`)]
  await fileSystem.write(`${folder}/ends with a dot.`, bytes())
  seen.names = (await fileSystem.list(folder)).sort()
  seen.onlyFiles = [await fileSystem.list(`${fileSystem.documents}/tried`), await fileSystem.exists(folder)]

  await fileSystem.delete(`${fileSystem.documents}/tried`)
  seen.deleted = [await fileSystem.exists(file), await fails(fileSystem.write(file, bytes(1)))]
  return seen
}

export const expected = {
  withoutFolder: [[], true],
  missing: [false, 0, true],
  pieces: [[[1, 2], [3, 4], [5]], 5],
  shorter: [[6]],
  moved: [[[7]], false],
  names: ['a b#1%20é?.jpg', 'ends with a dot.'],
  onlyFiles: [[], false],
  deleted: [false, true],
}
