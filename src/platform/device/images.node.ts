import { files, fileSystem } from '../storage/fileSystem.node'
import { fitInto, type Images } from './imagesTypes'
import { randomUUID } from '../uuid'

/** The images of tests: the first letters of a GIF, then what there is to know of the image, as JSON. */
interface TestImage {
  width: number
  height: number
  format: string
  /** Tells one photo from another. */
  content?: string
}

const START = 'GIF8'

export const testImage = (image: TestImage) => new TextEncoder().encode(START + JSON.stringify(image))

export function readTestImage(path: string): TestImage {
  const content = new TextDecoder().decode(files.get(path))
  if (!content.startsWith(START)) throw new Error(`${path} is no image`)
  return JSON.parse(content.slice(START.length)) as TestImage
}

export const images: Images = {
  getAddress: fileSystem.getAddress,
  getExtension: async ({ extension }) => extension ?? null,
  async copy({ uri }, path) {
    await fileSystem.write(path, fileSystem.readChunks(uri, Infinity))
  },
  async resize({ uri }, format, size) {
    const original = readTestImage(uri)
    const path = `${fileSystem.cache}/${randomUUID()}`
    await fileSystem.write(path, testImage({ ...original, ...fitInto(original, size), format }))
    return path
  },
}
