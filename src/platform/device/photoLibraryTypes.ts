import type { SourceImage } from './imagesTypes'

/** A photo that the user has taken or picked. */
export interface PickedPicture extends SourceImage {
  readonly width: number
  readonly height: number
  /** Once it has a copy in the pictures folder: the name of that file, and its path. */
  readonly fileName?: string
  readonly filePath?: string
}

export interface Album {
  readonly id: string
  readonly title: string
  /** Of its photos: videos don't count. */
  readonly count: number
}
