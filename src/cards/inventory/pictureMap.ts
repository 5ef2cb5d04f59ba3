import { captureException } from '../../platform/reporting/errorReporting'
import { getPicturesByEpPropIds, getPicturesForEpItemIds, getPicturesForSetPieceIds } from '../../repositories/pictures'
import type { InventoryDepartment } from '../pictureTags'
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

type Ids = readonly string[]

/** Of the things with these local ids. */
const READ_PICTURES: Record<InventoryDepartment, (ids: Ids) => Promise<PictureMap>> = {
  CM: async (ids) => pictureMapOf(await getPicturesForEpItemIds(ids), 'episodic_item_id'),
  PR: async (ids) => pictureMapOf(await getPicturesByEpPropIds(ids), 'episodic_prop_id'),
  SET: async (ids) => pictureMapOf(await getPicturesForSetPieceIds(ids), 'set_piece_id'),
}

/** Adds their photos to the things of a list. These are of use without them. */
export async function withPictures<Row extends { id: string }>(department: InventoryDepartment, rows: readonly Row[]) {
  const pictureMap = await READ_PICTURES[department](rows.map(({ id }) => id)).catch((error): PictureMap => {
    captureException(error)
    return {}
  })
  return { rows, pictureMap }
}
