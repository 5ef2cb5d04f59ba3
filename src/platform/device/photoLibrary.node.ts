import { fileSystem } from '../storage/fileSystem.node'
import type { PhotoLibrary } from './photoLibraryTypes'

/** Keeps photos in the folder, as browsers do. */
export const photoLibrary: Pick<PhotoLibrary, 'saveFile'> = {
  async saveFile(path, folder) {
    await fileSystem.makeFolder(folder)
    await fileSystem.write(path.replace(/^.*\//, `${folder}/`), fileSystem.readChunks(path, Infinity))
  },
}
