import { fileSystem } from '../storage/fileSystem'
import type * as phones from './images'
import { fitInto, QUALITY } from './imagesTypes'
import { randomUUID } from '../uuid'

export const images: typeof phones.images = {
  getAddress: fileSystem.getAddress,
  async getExtension({ uri }) {
    const { type } = await read(uri)
    return type.startsWith('image/') ? type.slice('image/'.length) : null
  },
  async copy({ uri }, path) {
    await fileSystem.write(path, await bytesOf(await read(uri)))
  },
  async resize({ uri }, format, size) {
    const original = await createImageBitmap(await read(uri))
    const { width, height } = fitInto(original, size)
    const canvas = new OffscreenCanvas(width, height)
    const context = canvas.getContext('2d')!
    context.imageSmoothingQuality = 'high'
    context.drawImage(original, 0, 0, width, height)
    original.close()
    const copy = await canvas.convertToBlob({ type: `image/${format.toLowerCase()}`, quality: QUALITY })
    const path = `${fileSystem.cache}/${randomUUID()}`
    await fileSystem.write(path, await bytesOf(copy))
    return path
  },
}

const read = async (address: string) => (await fetch(address)).blob()
const bytesOf = async (blob: Blob) => new Uint8Array(await blob.arrayBuffer())
