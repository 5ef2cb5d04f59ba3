export { CameraNotAuthorizedView } from './CameraNotAuthorizedView'
