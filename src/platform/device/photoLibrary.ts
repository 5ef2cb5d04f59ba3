import { type Asset, createAssetAsync, getAlbumsAsync, getAssetsAsync } from 'expo-media-library/legacy'
import { addressOf, fileSystem, pathOf } from '../storage/fileSystem'
import type { PhotoLibrary, PickedPicture } from './photoLibraryTypes'

export const photoLibrary: PhotoLibrary = {
  choose: null,
  async getAlbums() {
    const albums = await getAlbumsAsync({ includeSmartAlbums: true })
    const counted = albums.map(async ({ id, title }) => {
      // The album's own count includes videos.
      const { totalCount } = await getAssetsAsync({ album: id, first: 1, mediaType: 'photo' })
      return { id, title, count: totalCount }
    })
    return (await Promise.all(counted)).filter(({ count }) => count > 0)
  },
  async getPhotos({ count, after, album }) {
    const page = await getAssetsAsync({
      first: count,
      after,
      album: album?.id,
      mediaType: 'photo',
      sortBy: 'creationTime',
    })
    return { photos: page.assets.map(photoOf), next: page.hasNextPage ? page.endCursor : undefined }
  },
  save: async ({ uri }) => encoded((await createAssetAsync(uri)).uri),
  saveFile: async (path) => void (await createAssetAsync(await fileSystem.getAddress(path))),
  release: async () => {},
  forget: (uri) => fileSystem.delete(pathOf(uri)),
}

/**
 * Escapes the file path in a photo's address, since a "#" in the path would end the address. On iOS there is no path.
 */
const encoded = (uri: string) => uri.replace(/^file:\/\/(.*)/s, (_, path: string) => addressOf(path))

const photoOf = ({ uri, width, height, filename }: Asset): PickedPicture => ({
  uri: encoded(uri),
  width,
  height,
  extension: /\.([^.]*)$/.exec(filename)?.[1],
})
