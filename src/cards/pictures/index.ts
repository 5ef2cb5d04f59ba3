export { CameraNotAuthorizedView } from './CameraNotAuthorizedView'
export { Picture, type PictureProps } from './Picture'
export { usePictureUri } from './usePictureUri'
