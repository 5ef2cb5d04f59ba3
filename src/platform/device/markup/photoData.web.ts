import { randomUUID } from '../../uuid'
import { fileSystem } from '../../storage/fileSystem'
import type * as phones from './photoData'

export const readPhoto: typeof phones.readPhoto = (path) => fileSystem.getAddress(path)

export const writePhoto: typeof phones.writePhoto = async (data) => {
  const path = `${fileSystem.cache}/${randomUUID()}`
  await fileSystem.write(path, new Uint8Array(await (await fetch(data)).arrayBuffer()))
  return path
}
