import { tellFileChange } from './fileChanges'
import type * as phones from './fileSystem'

/** The origin's private file system. */
export const fileSystem: typeof phones.fileSystem = {
  documents: '/documents',
  cache: '/cache',
  async exists(path) {
    return addresses.has(path) || Boolean(await handleAt(path).catch(nothingIfMissing))
  },
  async size(path) {
    return (await fileAt(path))?.size ?? 0
  },
  async makeFolder(path) {
    await folderAt(path, true)
  },
  async list(path) {
    const folder = await folderAt(path).catch(nothingIfMissing)
    const names: string[] = []
    for await (const [name, { kind }] of folder?.entries() ?? []) if (kind === 'file') names.push(name)
    return names
  },
  async *readChunks(path, chunkSize) {
    const file = await (await handleAt(path)).getFile()
    for (let start = 0; start < file.size; start += chunkSize) {
      yield new Uint8Array(await file.slice(start, start + chunkSize).arrayBuffer())
    }
  },
  async write(path, content) {
    const writer = await (await handleAt(path, true)).createWritable()
    try {
      for await (const part of content instanceof Uint8Array ? [content] : content) {
        await writer.write(part as Uint8Array<ArrayBuffer>)
      }
      await writer.close()
    } catch (error) {
      await writer.abort().catch(() => {})
      throw error
    } finally {
      forgetAddress(path)
      tellFileChange(path)
    }
  },
  async move(from, to) {
    const [folder, name] = split(to)
    const handle = await handleAt(from)
    await handle.move(await folderAt(folder), name)
    for (const path of [from, to]) {
      forgetAddress(path)
      tellFileChange(path)
    }
  },
  async delete(path) {
    const [parent, name] = split(path)
    const folder = await folderAt(parent).catch(nothingIfMissing)
    folders.clear()
    await folder?.removeEntry(name, { recursive: true }).catch(nothingIfMissing)
    for (const known of addresses.keys()) if (`${known}/`.startsWith(`${path}/`)) forgetAddress(known)
    tellFileChange(path)
  },
  getAddress(path) {
    const known = addresses.get(path)
    if (known) return known
    const address = makeAddress(path)
    addresses.set(path, address)
    return address
  },
}

/**
 * Each address holds on to its file, so there is one a file, and none for a file that has changed, be it while the address
 * was being made.
 */
const addresses = new Map<string, Promise<string>>()

/** Browsers know a photo by its content. By its name it could be a page whose scripts read all that lies here. */
async function makeAddress(path: string): Promise<string> {
  try {
    const file = await (await handleAt(path)).getFile()
    return URL.createObjectURL(file.slice(0, file.size, 'image/jpeg'))
  } catch (error) {
    addresses.delete(path)
    throw error
  }
}

function forgetAddress(path: string) {
  addresses.get(path)?.then(URL.revokeObjectURL, () => {})
  addresses.delete(path)
}

function split(path: string): [folder: string, name: string] {
  const end = path.lastIndexOf('/')
  return [path.slice(0, end), path.slice(end + 1)]
}

/** A gallery asks for hundreds of files in the same folder. */
const folders = new Map<string, Promise<FileSystemDirectoryHandle>>()

async function folderAt(path: string, create = false): Promise<FileSystemDirectoryHandle> {
  const known = create ? undefined : folders.get(path)
  if (known) return known
  const folder = findFolder(path, create)
  folders.set(path, folder)
  folder.catch(() => folders.delete(path))
  return folder
}

async function findFolder(path: string, create: boolean): Promise<FileSystemDirectoryHandle> {
  let folder = await navigator.storage.getDirectory()
  for (const name of path.split('/').slice(1)) folder = await folder.getDirectoryHandle(name, { create })
  return folder
}

async function handleAt(path: string, create = false): Promise<FileSystemFileHandle> {
  const [folder, name] = split(path)
  return (await folderAt(folder, create && folder === fileSystem.cache)).getFileHandle(name, { create })
}

async function fileAt(path: string): Promise<File | undefined> {
  const handle = await handleAt(path).catch(nothingIfMissing)
  return handle?.getFile()
}

/** Also when there is a folder in place of a file. */
function nothingIfMissing(error: DOMException): undefined {
  if (!['NotFoundError', 'TypeMismatchError'].includes(error.name)) throw error
}

// Not in TypeScript's own description yet.
declare global {
  interface FileSystemDirectoryHandle {
    entries(): AsyncIterable<[name: string, handle: FileSystemHandle]>
  }
  interface FileSystemFileHandle {
    move(folder: FileSystemDirectoryHandle, name: string): Promise<void>
  }
}
