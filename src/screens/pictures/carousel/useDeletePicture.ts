import { useState } from 'react'
import type { Picture } from '../../../entities/pictures'
import { isUnlinkPictureError } from '../../../platform/reporting/appErrors'
import { captureException, captureUnlinkPictureError } from '../../../platform/reporting/errorReporting'
import { destroyPictureRecordInDb, getPicture, pictures, updatePictureTags } from '../../../repositories/pictures'
import { useAppDispatch, useUserId } from '../../../store/accessors'
import { openDeletePhotoModal, openDeletePictureErrorModal } from '../../../store/commands/dialogs'
import { closeRootModal } from '../../../store/rootModal'
import { deletePictureComplete } from '../../../sync/photos/pictureActions'

/** Gives a function that deletes the photo once the user has confirmed it, and whether that is under way. */
export function useDeletePicture(pictureId: string, onDeleted: () => void) {
  const dispatch = useAppDispatch()
  const userId = useUserId()!
  const [isDeleting, setIsDeleting] = useState(false)

  async function deletePicture() {
    setIsDeleting(true)
    dispatch(closeRootModal())
    let picture: Picture | null = null
    try {
      picture = await getPicture(pictureId)
      if (picture) {
        await updatePictureTags({ picture, tags: [], userId })
        await destroyPictureRecordInDb(userId, picture)
        dispatch(deletePictureComplete(picture))
        await pictures.unlink(picture, userId)
      }
      onDeleted()
    } catch (error) {
      setIsDeleting(false)
      if (isUnlinkPictureError(error)) {
        // The photo itself is gone.
        captureUnlinkPictureError(error)
        onDeleted()
        return
      }
      dispatch(openDeletePictureErrorModal())
      captureException(Object.assign(error as Error, { name: 'DeletePictureError' }), { picture })
    }
  }

  return [() => dispatch(openDeletePhotoModal(() => void deletePicture())), isDeleting] as const
}
