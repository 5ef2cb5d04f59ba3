import type { CameraParams } from '../../../routes/pictures'
import { useNavigate } from '../../../routes/useNavigate'
import type { PickedPicture } from '../../../platform/device/photoLibraryTypes'

/** The user is asked whose the photos are only when nothing tells it. */
export function useGoToReview(params: CameraParams) {
  const navigate = useNavigate()
  return (pictures: PickedPicture[], onDrop?: (picture: PickedPicture) => void) => {
    const { department } = params
    if (pictures.length === 0) return
    if (department) navigate('AddMultiplePictures', { ...params, department, pictures, onDrop })
    else navigate('ChooseDepartmentForPicture', { ...params, pictures, onDrop })
  }
}
