import type { NavigatorScreenParams } from '@react-navigation/native'
import type { DepartmentAbbrev, NO_DEPARTMENT_ABBREV } from '../entities/departments/departmentList'
import type { EpisodicActor } from '../entities/people'
import type { Picture } from '../entities/pictures'
import type { EpisodicCharacter } from '../entities/scenesAndCharacters'
import type { EpisodicItem, EpisodicProp, SetPiece } from '../entities/departments/inventory'
import type { Change, HaChange, MuChange } from '../entities/departments/looks'
import type { Set } from '../entities/departments/sets'
import type { Album, PickedPicture } from '../platform/device/photoLibraryTypes'
import type { PhotoRecord, PictureTag } from '../repositories/pictures'
import type { EntityRecord } from '../entities/entity'
import type { CharacterSceneLinks, PropInScene, SceneRecord, WornInScene } from '../repositories/scenes'
import type { SceneViewTabs } from '../store/choices/viewChoices'

// Every route of the application with what its screen is given. Screens reach each other by these names alone. A record
// among the parameters only tells which one is meant: it may be older than what is stored.

export type RootRoutes = {
  Main: undefined
  Auth: undefined
}

export type AuthRoutes = {
  SignIn: undefined
  RegisterWithMarlowen: undefined
  ForgotPassword: undefined
  ForgotPasswordEmailSent: undefined
  NoConnection: undefined
  CreatePin: undefined
  ClaimAccount: undefined
}

export type OnboardingRoutes = {
  SelectEpisodic: undefined
  SelectProductions: { episodicId: number }
}

/** Of the signed-in area only one is there at a time. */
export type SwitchRoutes = {
  MainStack: undefined
  InitialSync: undefined
  Onboarding: undefined
}

/** Each kind of record has a view, which opens inside the tab that leads to it. */
export type ViewRoutes = {
  SceneView: { sceneId: number; isFiltered?: boolean }
  CharacterView: { episodicCharacterId: number }
  ActorView: { episodicActorId: number }
  ChangeView: { changeId: string }
  HaChangeView: { haChangeId: string }
  MuChangeView: { muChangeId: string }
  SetView: { setId: number }
}

/** What each view calls the id of its record. By it the navigators tell the records apart. */
export const recordIds = {
  SceneView: 'sceneId',
  CharacterView: 'episodicCharacterId',
  ActorView: 'episodicActorId',
  ChangeView: 'changeId',
  HaChangeView: 'haChangeId',
  MuChangeView: 'muChangeId',
  SetView: 'setId',
} as const satisfies { [View in keyof ViewRoutes]: keyof ViewRoutes[View] }

export type ScenesRoutes = ViewRoutes & {
  Home: undefined
}

export type SearchRoutes = ViewRoutes & {
  Home: undefined
}

export type TabRoutes = {
  Home: undefined
  Scenes: NavigatorScreenParams<ScenesRoutes> | undefined
  Episodes: { episodicId: number }
  Help: undefined
  Search: NavigatorScreenParams<SearchRoutes> | undefined
}

/** What the user has chosen for one or more photos. */
export interface ChosenTags {
  tags: PictureTag[]
  fitting_research: 0 | 1
  /** Only when it was changed. */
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
  /** Saves them. The editor stays open until it is done, and after a failure. */
  onAddTags: (chosen: ChosenTags) => Promise<void> | void
}

type PictureRoutes = {
  Carousel: { pictures: readonly PhotoRecord[]; index: number; isSceneOmitted?: boolean }
  AddTags: AddTagsParams
}

export type HomeRoutes = ViewRoutes &
  PictureRoutes & {
    HomeScreenNew: undefined
    Settings: undefined
    CharacterIndex: undefined
    ActorIndex: undefined
    SetIndex: undefined
    InventoryIndex: undefined
    HaChangeIndex: undefined
    MuChangeIndex: undefined
    ChangeIndex: undefined
    SyncingStatus: undefined
    PhotosToUploadScreen: undefined
    WorkOfflineSetting: undefined
    PhotoSyncingSetting: undefined
    TouchIDSetting: { biometricType: 'face' | 'fingerprint' | 'biometrics' }
    DateFormatSetting: undefined
    AboutSetting: undefined
    Help: undefined
    SwitchDepartments: undefined
    Search: NavigatorScreenParams<SearchRoutes> | undefined
    UntaggedGallery: undefined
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

type ParamsWithPictures = CameraParams & { pictures: PickedPicture[] }

export type CameraRoutes = {
  Camera: CameraParams
  Albums: CameraParams
  Gallery: CameraParams & { album?: Album }
  ChooseDepartmentForPicture: ParamsWithPictures
  AddMultiplePictures: ParamsWithPictures & { department: PictureDepartment }
  /** Shows the first photo alone. */
  AddPicture: ParamsWithPictures & { department: PictureDepartment }
}

/** A character in a scene. `api_id` is that of its row in the scene's production: a UUID while the server doesn't know it. */
export type SceneCharacter = Pick<
  CharacterSceneLinks,
  'episodic_character_id' | 'char_num' | 'first_name' | 'last_name' | 'is_primary'
> & { api_id: string | number | null }

/** What a form for the use of a look in a scene is given. */
interface LookInScene {
  character: SceneCharacter
  prodId: number | null
  scene: SceneRecord
  header: 'add' | 'edit'
}

/** Above the tabs, which they cover. */
export type MainRoutes = ViewRoutes &
  PictureRoutes & {
    BottomTabs: NavigatorScreenParams<TabRoutes> | undefined
    SwitchEpisodic: undefined
    SwitchProductions: { episodicId: number }
    SignOut: undefined
    CameraStack: NavigatorScreenParams<CameraRoutes>
    AddItemsToChangeForm: { change: Change }
    AddItemsToCharacterForm: { epChar: EpisodicCharacter }
    AddPropsToCharacterForm: { epChar: EpisodicCharacter }
    AddPropsToSceneForm: { scene: SceneRecord }
    AddSetPiecesToSetForm: { set: Set; setPieces: SetPiece[] }
    AddChangeForm: { episodicCharacter?: EpisodicCharacter; characters?: EpisodicCharacter[] }
    AddHaChangeForm: { episodicCharacter?: EpisodicCharacter; characters?: EpisodicCharacter[] }
    AddMuChangeForm: { episodicCharacter?: EpisodicCharacter; characters?: EpisodicCharacter[] }
    EditChangeForm: { change: Change; episodicCharacter: EpisodicCharacter }
    EditHaChangeNumForm: { change: HaChange; episodicCharacter: EpisodicCharacter }
    EditMuChangeNumForm: { change: MuChange; episodicCharacter: EpisodicCharacter }
    EditHaChangeForm: { haChange: HaChange; orderedFields: string[] }
    EditMuChangeForm: { muChange: MuChange; orderedFields: string[] }
    ChangeSceneForm: LookInScene & { changeScene?: WornInScene<'CM'> }
    HaChangeSceneForm: LookInScene & { haChangeScene?: WornInScene<'HA'> }
    MuChangeSceneForm: LookInScene & { muChangeScene?: WornInScene<'MU'> }
    PropSceneForm: {
      propScene?: PropInScene
      epProp?: EntityRecord<(typeof EpisodicProp)['columns']>
      scene: SceneRecord
      char?: SceneCharacter
      tab?: SceneViewTabs
      hideExistingProps?: boolean
    }
    EditActorForm: { epActor: EpisodicActor; orderedFields: string[] }
    AddPropsToCharacterSceneForm: { char: SceneCharacter; scene: SceneRecord }
    CharPropForm: { epProp?: EpisodicProp; epChar: EpisodicCharacter }
    CharCmEpItemForm: { epItem?: EpisodicItem; epChar: EpisodicCharacter }
    ChangeItemForm: { epItem?: EpisodicItem; change: Change }
    /** An empty `inventoryId` for a new item; `department` is a department id. */
    InventoryForm: { inventoryId: string; department: number }
    SetPieceForm: { setPieceId?: string; set?: Set; addNew?: boolean; hideExistingSetProps?: boolean }
    VisibilityForm: { department: number; field?: string; value?: unknown; ignoreFields?: string[] }
    AddScenesToCharacterForm: { epChar: EpisodicCharacter }
    AddCharacterToSceneForm: { scene: SceneRecord }
    CharacterFormScreen: { epCharData?: EpisodicCharacter; ProdIdsInExistChar?: number[]; editChar?: boolean }
    EditSceneView: {
      sceneId: number
      cloneScene?: boolean
      scriptLocationId?: string | number | null
      scriptLocationName?: string | null
    }
    EditPicture: { pictureId: string; uri: string; upload?: number | null; uploadedNotDownloaded?: number | null }
  }

type Routes = AuthRoutes & OnboardingRoutes & MainRoutes & CameraRoutes & TabRoutes & Omit<HomeRoutes, keyof TabRoutes>

declare global {
  namespace ReactNavigation {
    interface RootParamList extends Routes {}
  }
}
