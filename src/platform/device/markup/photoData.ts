import { File } from 'expo-file-system'
import { randomUUID } from '../../uuid'
import { fileSystem } from '../../storage/fileSystem'

/** An address that the editor can load. A web view reaches no files: there it holds the whole photo. */
export async function readPhoto(path: string): Promise<string> {
  return `data:image/jpeg;base64,${await new File(await fileSystem.getAddress(path)).base64()}`
}

/** Writes what a data address holds into a new file of the cache folder. */
export async function writePhoto(data: string): Promise<string> {
  const path = `${fileSystem.cache}/${randomUUID()}`
  new File(await fileSystem.getAddress(path)).write(data.slice(data.indexOf(',') + 1), { encoding: 'base64' })
  return path
}
