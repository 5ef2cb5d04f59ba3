import type * as phones from './photoLibrary'

/** Browsers have none, but a file chooser. Tests replace these functions. */
export const photoLibrary: typeof phones.photoLibrary = {
  choose: async (onlyOne) => Promise.all((await chooseFiles(onlyOne)).map(photoOf)),
  getAlbums: async () => [],
  getPhotos: async () => ({ photos: [] }),
  save: async (uri) => uri,
  forget: async (uri) => URL.revokeObjectURL(uri),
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
  // A file that only its name calls an image has no size. The review tells.
  await new Promise((resolve) => (image.onload = image.onerror = resolve))
  return { uri: image.src, width: image.naturalWidth, height: image.naturalHeight }
}
