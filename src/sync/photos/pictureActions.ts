import { createAction } from '@reduxjs/toolkit'
import type { CreatedPictures, getPicturesByEpPropIds } from '../../repositories/pictures'

/** A photo as the galleries read it. */
export type GalleryPicture = Awaited<ReturnType<typeof getPicturesByEpPropIds>>[number]

export const createSavePicturesAction = createAction('[Pictures] Save Pictures')
export const savePicturesComplete = createAction<CreatedPictures>('[Pictures] Save Pictures Complete')
/** A form has saved the thing for which photos waited under this `uuid`. */
export const createSavePictureTagsCompleteAction = createAction<string>('[Pictures] Save Picture Tags Complete')
export const deletePictureComplete = createAction<{ id: string }>('[Pictures] Delete Pictures Complete')
export const createGetPicturesByEpPropIdComplete = createAction(
  '[Pictures] Get Pictures By EpProp Id Complete',
  (pictures: GalleryPicture[], epPropId: string) => ({ payload: { pictures, epPropId } }),
)
