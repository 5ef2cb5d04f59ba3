import type { SourceImage } from './imagesTypes'

/** A photo that the user has taken or picked. */
export interface PickedPicture extends SourceImage {
  readonly width: number
  readonly height: number
  /** Once it has a copy in the pictures folder: the name of that file, and its path. */
  readonly fileName?: string
  readonly filePath?: string
}

/** It may be no photo, or one that the browser can't show. */
export interface ChosenFile {
  readonly name: string
  /** Puts the photo in a temporary place, or gives null when it is none. */
  read(): Promise<PickedPicture | null>
}

export interface Album {
  readonly id: string
  readonly title: string
  /** Of its photos: videos don't count. */
  readonly count: number
}

interface PhotoPage {
  photos: PickedPicture[]
  /** Where the next page begins; undefined after the last one. */
  next?: string
}

/** The photos of the device. */
export interface PhotoLibrary {
  /** Where there is no library: has the user choose files, one alone if need be. */
  choose: ((onlyOne: boolean) => Promise<ChosenFile[]>) | null
  getAlbums(): Promise<Album[]>
  /** The latest come first. Without an album, those of the whole library, or all that `save` has put into the folder. */
  getPhotos(options: { count: number; after?: string; album?: Album; folder?: string }): Promise<PhotoPage>
  /** Takes a copy of a photo and gives its address there. Where there is no library, the photo is kept in the folder. */
  save(photo: PickedPicture, folder: string): Promise<string>
  /** Puts an image file of the application among the latest photos, as `save` does. */
  saveFile(path: string, folder: string): Promise<void>
  /** The application has these photos, or the user has dropped them: they needn't be kept in a folder. */
  release(photos: readonly PickedPicture[]): Promise<void>
  /** Frees a photo in a temporary place. */
  forget(uri: string): Promise<void>
}
