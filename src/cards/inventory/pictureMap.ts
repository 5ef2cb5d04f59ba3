import type { Thumbnail } from '../RecordRow'

/** The photo of each row, by the row's id. */
export type PictureMap = Readonly<Record<string, Thumbnail>>

/** Of each thing's photos the first. The column tells which thing a photo shows. */
export function pictureMapOf<Column extends string, Photo extends Record<Column, string> & NonNullable<Thumbnail>>(
  photos: readonly Photo[],
  column: Column,
): PictureMap {
  return Object.fromEntries([...photos].reverse().map((photo) => [photo[column], photo]))
}
