import { useState } from 'react'
import { randomUUID } from '../../platform/uuid'
import { useAppDispatch, useAppSelector } from '../../store/accessors'
import { createSavePictureTagsCompleteAction } from '../../sync/photos/pictureActions'

/** The photos that are taken in a form for a thing which isn't saved yet: their tag has the `uuid` in place of an id. */
export function useWaitingPhotos() {
  const dispatch = useAppDispatch()
  const [uuid] = useState(randomUUID)
  const photos = useAppSelector((state) => state.pictures.uuidsToBeTagged[uuid])
  /** To be called once the thing is saved together with them: none waits for the next one. */
  const areTagged = () => void dispatch(createSavePictureTagsCompleteAction(uuid))
  return { uuid, photos, areTagged }
}
