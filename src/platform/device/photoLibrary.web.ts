import type * as phones from './photoLibrary'
import type { PickedPicture } from './photoLibraryTypes'

/** The latest come first. */
const kept: PickedPicture[] = []

/**
 * Browsers have none, but a file chooser. What was taken is kept while the page is open: who leaves the camera too early
 * finds it there again. Tests replace these functions.
 */
export const photoLibrary: typeof phones.photoLibrary = {
  choose: async (onlyOne) => Promise.all((await chooseFiles(onlyOne)).map(photoOf)),
  getAlbums: async () => [],
  async getPhotos({ count }) {
    // The camera asks when it opens: nothing shows the older ones then.
    for (const { uri } of kept.splice(count)) URL.revokeObjectURL(uri)
    return { photos: [...kept] }
  },
  async save(photo) {
    // A file that only its name calls an image has no size.
    if (photo.width > 0) kept.unshift(photo)
    return photo.uri
  },
  forget: async () => {},
}

function chooseFiles(onlyOne: boolean) {
  const input = Object.assign(document.createElement('input'), { type: 'file', accept: 'image/*', multiple: !onlyOne })
  return new Promise<File[]>((resolve) => {
    input.onchange = () => resolve(Array.from(input.files!))
    input.oncancel = () => resolve([])
    input.click()
  })
}

async function photoOf(file: File) {
  const image = new Image()
  image.src = URL.createObjectURL(file)
  await new Promise((resolve) => (image.onload = image.onerror = resolve))
  return { uri: image.src, width: image.naturalWidth, height: image.naturalHeight }
}
