import { HomeScreen } from '../screens/home'
import type { HomeRoutes, ScenesRoutes, SearchRoutes } from '../kit/routes'
import { PhotosToUploadScreen, UntaggedGallery } from '../screens/pictures'
import { SceneIndexScreen } from '../screens/scenes'
import { SearchScreen } from '../screens/search'
import {
  AboutSettingScreen,
  DateFormatSettingScreen,
  HelpScreen,
  PhotoSyncingSettingScreen,
  SettingsScreen,
  SyncingStatusScreen,
  TouchIDSettingScreen,
  WorkOfflineSettingScreen,
} from '../screens/settings'
import { SwitchDepartmentsScreen } from '../screens/shows'
import { createStack } from '../kit/createStack'
import { NotThereYet } from './NotThereYet'
import { pictureScreens, views } from './sharedScreens'

const SearchStack = createStack<SearchRoutes>('Home', { Home: SearchScreen, ...views })

export const tabStacks = {
  Home: createStack<HomeRoutes>('HomeScreenNew', {
    HomeScreenNew: HomeScreen,
    Settings: SettingsScreen,
    SyncingStatus: SyncingStatusScreen,
    WorkOfflineSetting: WorkOfflineSettingScreen,
    PhotoSyncingSetting: PhotoSyncingSettingScreen,
    TouchIDSetting: TouchIDSettingScreen,
    DateFormatSetting: DateFormatSettingScreen,
    AboutSetting: AboutSettingScreen,
    Help: HelpScreen,
    SwitchDepartments: SwitchDepartmentsScreen,
    CharacterIndex: NotThereYet,
    ActorIndex: NotThereYet,
    SetIndex: NotThereYet,
    InventoryIndex: NotThereYet,
    HaChangeIndex: NotThereYet,
    MuChangeIndex: NotThereYet,
    ChangeIndex: NotThereYet,
    PhotosToUploadScreen,
    UntaggedGallery,
    Search: SearchStack,
    ...views,
    ...pictureScreens,
  }),
  Scenes: createStack<ScenesRoutes>('Home', { Home: SceneIndexScreen, ...views }),
  Search: SearchStack,
}
