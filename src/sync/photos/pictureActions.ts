import { createAction } from '@reduxjs/toolkit'
import type { CreatedPictures, getPicturesByEpPropIds } from '../../repositories/pictures'

/** A photo as the galleries read it. */
export type GalleryPicture = Awaited<ReturnType<typeof getPicturesByEpPropIds>>[number]

export const createSavePicturesAction = createAction('[Pictures] Save Pictures')
export const savePicturesComplete = createAction<CreatedPictures>('[Pictures] Save Pictures Complete')
export const createSavePictureTagsCompleteAction = createAction(
  '[Pictures] Save Picture Tags Complete',
  (tagEntities: readonly { picture_id: string | null }[] | undefined, uuid: string) => ({
    payload: { tagEntities, uuid },
  }),
)
export const deletePictureComplete = createAction<{ id: string }>('[Pictures] Delete Pictures Complete')
export const createGetPicturesByEpPropIdComplete = createAction(
  '[Pictures] Get Pictures By EpProp Id Complete',
  (pictures: GalleryPicture[], epPropId: string) => ({ payload: { pictures, epPropId } }),
)
