/** An image anywhere on the device: a file, a photo of the library or, in the browser, an object of the page. */
export interface SourceImage {
  /** Its address, as `getAddress` or the photo library gives it. */
  readonly uri: string
  /** As far as its name tells. */
  readonly extension?: string | null
}

type ImageFormat = 'JPEG' | 'PNG'

export interface Images {
  /** The address by which screens show an image file. Another one when the file has changed: they keep what they have drawn. */
  getAddress(path: string): Promise<string>
  /** The extension for a file that holds the very same image. In the browser only the image's type tells it. */
  getExtension(image: SourceImage): Promise<string | null>
  /** Copies the image, as it is, to a path. */
  copy(image: SourceImage, path: string): Promise<void>
  /**
   * Makes an upright copy without metadata that fits into a square of the given size in pixels, never enlarged; without
   * a size the copy is as large as the image. Gives the path of a new file in the cache folder.
   */
  resize(image: SourceImage, format: ImageFormat, size?: number): Promise<string>
}

/** Of the copies, from 0 to 1. */
export const QUALITY = 0.75

interface Size {
  readonly width: number
  readonly height: number
}

export function fitInto({ width, height }: Size, square = Infinity): Size {
  const scale = Math.min(1, square / width, square / height)
  return { width: Math.max(1, Math.round(width * scale)), height: Math.max(1, Math.round(height * scale)) }
}
