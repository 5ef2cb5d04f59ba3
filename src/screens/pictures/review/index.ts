export { AddMultiplePicturesScreen } from './AddMultiplePicturesScreen'
export { AddPictureScreen } from './AddPictureScreen'
export { EditPictureScreen } from './EditPictureScreen'
