import { useNavigation } from '@react-navigation/native'
import { useRef, useState } from 'react'
import { showZelToast } from '../../../kit'
import type { CameraParams, PictureDepartment } from '../../../routes/pictures'
import { captureException, captureUnlinkPictureError } from '../../../platform/reporting/errorReporting'
import type { PickedPicture } from '../../../platform/device/photoLibraryTypes'
import {
  createPicturesWithTags,
  type PictureTag,
  savePictureToApp,
  unLinkCachedPictures,
} from '../../../repositories/pictures'
import { useAppDispatch, useAppSelector, useSelectedEpisodicId, useUserId } from '../../../store/accessors'
import { openAddPicturesErrorModal } from '../../../store/commands/dialogs'
import { notAdded } from '../../../text/notAdded'
import { createSavePicturesAction, savePicturesComplete } from '../../../sync/photos/pictureActions'

interface NewPictures {
  tags: PictureTag[]
  pictures: readonly PickedPicture[]
  department: PictureDepartment
  fitting_research: number
  establishing: number
  onCreate?: CameraParams['onCreate']
  description?: string
  /** Those that have a file of their own already keep it. */
  skipAddingPictures?: boolean
}

/**
 * Saves new photos with their tags, closes the camera and tells who opened it. The save answers whether the rows are
 * written: from then on the files belong to them, whatever happens next.
 */
export function useSavePictures(photos: NewPictures): [save: () => Promise<boolean>, saving: boolean] {
  const { tags, pictures, department, fitting_research, establishing, description, onCreate } = photos
  const dispatch = useAppDispatch()
  const userId = useUserId()!
  const episodicId = useSelectedEpisodicId()!
  const keepFullSize = useAppSelector((state) => state.settings.photoSyncFullSizeEnabled)
  const closeCamera = useCloseCamera()
  const [saving, setSaving] = useState(false)
  const running = useRef<Promise<boolean>>(undefined)

  async function write(copies: string[]) {
    const fileNames: string[] = []
    for (const picture of pictures) {
      let name = photos.skipAddingPictures ? picture.fileName : undefined
      if (!name) copies.push((name = await savePictureToApp(picture, keepFullSize)))
      fileNames.push(name)
    }
    dispatch(createSavePicturesAction())
    const marks = { fitting_research, establishing, description }
    return createPicturesWithTags({ fileNames, tags, userId, department, episodicId, ...marks })
  }

  async function run(): Promise<boolean> {
    const copies: string[] = []
    setSaving(true)
    try {
      const created = await write(copies)
      try {
        dispatch(savePicturesComplete(created))
        closeCamera()
        showZelToast(notAdded(created.gone.map(({ title }) => title)))
        onCreate?.({ tags, pictures: created.pictures })
      } catch (error) {
        captureException(error)
      }
      return true
    } catch (error) {
      // The browser's own errors refuse an assignment.
      const named = Object.defineProperty(error as Error, 'name', { value: 'UseSavePictureError' })
      captureException(named, { pictures: { ...pictures } })
      dispatch(openAddPicturesErrorModal(error))
      await unLinkCachedPictures(copies).catch(captureUnlinkPictureError)
      return false
    } finally {
      running.current = undefined
      setSaving(false)
    }
  }

  // A second press comes before the button is drawn as disabled.
  return [() => (running.current ??= run()), saving]
}

/** Closes the whole stack of the camera, unless the user has left it already. */
function useCloseCamera() {
  const navigation = useNavigation()
  return () => {
    if (navigation.isFocused()) navigation.getParent()!.goBack()
  }
}
