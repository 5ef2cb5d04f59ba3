import { createStack, form, type ScreensOf, withoutSwipeBack } from '../../kit/createStack'
import type { CameraRoutes, PictureRoutes } from '../../routes/pictures'
import { AddTags } from './AddTags'
import { AlbumsScreen, CameraScreen, ChooseDepartmentForPictureScreen, GalleryScreen } from './camera'
import { CarouselScreen } from './carousel'
import { PhotosToUploadScreen } from './PhotosToUploadScreen'
import { AddMultiplePicturesScreen, AddPictureScreen, EditPictureScreen } from './review'
import { UntaggedGallery } from './UntaggedGallery'

const CameraStack = createStack<CameraRoutes>('Camera', {
  Camera: withoutSwipeBack(CameraScreen),
  Albums: AlbumsScreen,
  Gallery: GalleryScreen,
  ChooseDepartmentForPicture: ChooseDepartmentForPictureScreen,
  AddMultiplePictures: withoutSwipeBack(AddMultiplePicturesScreen),
  AddPicture: withoutSwipeBack(AddPictureScreen),
})

const photoScreens = { Carousel: form(CarouselScreen), AddTags: form(AddTags) }

export const pictureScreens: ScreensOf<PictureRoutes> = {
  home: { ...photoScreens, PhotosToUploadScreen, UntaggedGallery },
  forms: { ...photoScreens, CameraStack: form(CameraStack), EditPicture: form(EditPictureScreen) },
}
