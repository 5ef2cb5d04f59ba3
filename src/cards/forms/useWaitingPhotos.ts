import { useState } from 'react'
import { randomUUID } from '../../platform/uuid'
import { useAppDispatch, useAppSelector } from '../../store/accessors'
import { createSavePictureTagsCompleteAction } from '../../sync/photos/pictureActions'

type Tags = Parameters<typeof createSavePictureTagsCompleteAction>[0]

/** The photos that are taken in a form for a thing which isn't saved yet: their tag has the `uuid` in place of an id. */
export function useWaitingPhotos() {
  const dispatch = useAppDispatch()
  const [uuid] = useState(randomUUID)
  const photos = useAppSelector((state) => state.pictures.uuidsToBeTagged[uuid])
  /** Takes the tags that were stored together with the thing. */
  const areTagged = (tags: Tags) => void dispatch(createSavePictureTagsCompleteAction(tags, uuid))
  return { uuid, photos, areTagged }
}
