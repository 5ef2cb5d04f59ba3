export { AlbumsScreen } from './AlbumsScreen'
export { CameraScreen } from './CameraScreen'
export { ChooseDepartmentForPictureScreen } from './ChooseDepartmentForPictureScreen'
export { GalleryScreen } from './GalleryScreen'
