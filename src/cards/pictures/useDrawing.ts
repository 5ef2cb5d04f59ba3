import type { UnknownAction } from '@reduxjs/toolkit'
import { useState } from 'react'
import { openMarkupEditor } from '../../kit'
import { captureException } from '../../platform/reporting/errorReporting'
import type { Draw, DrawResult } from '../../repositories/pictures'
import { useAppDispatch } from '../../store/accessors'
import {
  openDrawingErrorModal,
  openPhotoDeletedModal,
  openSyncErrorModalForPictureFilePathNoFound,
  openWatermarkedPhotoModal,
} from '../../store/commands/dialogs'

/** What tells why the photo can't be drawn on. */
const OBSTACLES: { [Result in DrawResult]?: () => UnknownAction } = {
  missing: () => openSyncErrorModalForPictureFilePathNoFound(true),
  watermarked: openWatermarkedPhotoModal,
  deleted: openPhotoDeletedModal,
}

/**
 * Gives a function that has the user draw with one of the services for it, and whether that is under way. It answers
 * whether the photo has changed; what goes wrong is told in a dialog.
 */
export function useDrawing(): [draw: (work: (draw: Draw) => Promise<DrawResult>) => Promise<boolean>, busy: boolean] {
  const dispatch = useAppDispatch()
  const [isDrawing, setIsDrawing] = useState(false)

  async function draw(work: (draw: Draw) => Promise<DrawResult>): Promise<boolean> {
    setIsDrawing(true)
    try {
      const result = await work(openMarkupEditor)
      const obstacle = OBSTACLES[result]
      if (obstacle) dispatch(obstacle())
      return result === 'drawn'
    } catch (error) {
      captureException(error)
      dispatch(openDrawingErrorModal(error))
      return false
    } finally {
      setIsDrawing(false)
    }
  }

  return [draw, isDrawing]
}
