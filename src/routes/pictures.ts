import type { NavigatorScreenParams } from '@react-navigation/native'
import type { DepartmentAbbrev, NO_DEPARTMENT_ABBREV } from '../entities/departments/departmentList'
import type { Picture } from '../entities/pictures'
import type { Album, PickedPicture } from '../platform/device/photoLibraryTypes'
import type { PhotoRecord, PictureTag } from '../repositories/pictures'

/** What the user has chosen for one or more photos. Marks are there only when they were changed. */
export interface ChosenTags {
  tags: PictureTag[]
  fitting_research?: 0 | 1
  establishing?: 0 | 1
}

export interface AddTagsParams {
  /** To start with. */
  tags?: PictureTag[]
  /** Whose tags they are. */
  department: DepartmentAbbrev
  establishing?: boolean | number | null
  fitting_research?: number | null
  /** No tag can be given the photo as its main one. */
  mainPhotoDisabled?: boolean
  /** Some of the photos are establishing: they can't become research. */
  someEstablishing?: boolean
  /** In place of going back. */
  onClose?: () => void
  /**
   * Saves them. The editor stays open until it is done, and after a failure. It may tell which of them were gone.
   */
  onAddTags: (chosen: ChosenTags) => Promise<{ gone: PictureTag[] } | void> | void
}

/** On the home tab, and above the tabs. */
type PhotoScreens = {
  Carousel: { pictures: readonly PhotoRecord[]; index: number; isSceneOmitted?: boolean }
  AddTags: AddTagsParams
}

/** Whose a photo is; "NA" for those of actors, who belong to no department. */
export type PictureDepartment = DepartmentAbbrev | typeof NO_DEPARTMENT_ABBREV

/** Opens the camera for new photos of something. */
export interface CameraParams {
  /** Of every new photo. */
  tags: PictureTag[]
  /** Unless given, the only selected one, or the one that the user picks. */
  department?: PictureDepartment
  onlyOne?: boolean
  fitting_research?: number
  establishing?: number
  sceneId?: number
  /** Of the character's row in the production. Wins over `epCharId`. */
  charId?: number
  epCharId?: number
  /** Tags the photos with what the character wears in the scene, once their department is known. */
  autoTagChangeLook?: boolean
  /** Told when the photos are saved and the camera has closed. */
  onCreate?: (created: { tags: PictureTag[]; pictures: Picture[] }) => void
}

type ParamsWithPictures = CameraParams & {
  pictures: PickedPicture[]
  /** Told when the user doesn't want one of them. */
  onDrop?: (picture: PickedPicture) => void
}

export type CameraRoutes = {
  Camera: CameraParams
  Albums: CameraParams
  Gallery: CameraParams & { album?: Album }
  ChooseDepartmentForPicture: ParamsWithPictures
  AddMultiplePictures: ParamsWithPictures & { department: PictureDepartment }
  /** Shows the first photo alone. */
  AddPicture: ParamsWithPictures & { department: PictureDepartment }
}

export interface PictureRoutes {
  home: PhotoScreens & {
    PhotosToUploadScreen: undefined
    UntaggedGallery: undefined
  }
  forms: PhotoScreens & {
    CameraStack: NavigatorScreenParams<CameraRoutes>
    EditPicture: { pictureId: string; uri: string; upload?: number | null; uploadedNotDownloaded?: number | null }
  }
}
