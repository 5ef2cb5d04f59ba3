export { AddTags } from './AddTags'
export { AddMultiplePicturesScreen } from './review'
export { PhotosToUploadScreen } from './PhotosToUploadScreen'
export { UntaggedGallery } from './UntaggedGallery'
