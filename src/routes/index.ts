import type { NavigatorScreenParams } from '@react-navigation/native'
import type { ChangeRoutes } from './changes'
import type { CharacterRoutes } from './characters'
import type { InventoryRoutes } from './inventory'
import type { CameraRoutes, PictureRoutes } from './pictures'
import type { SceneRoutes } from './scenes'
import type { SettingRoutes } from './settings'
import type { OnboardingRoutes, ShowRoutes } from './shows'
import type { AuthRoutes } from './signIn'

// Every route of the application with what its screen is given: a file for each subject, and here the navigators that
// they make together. Screens reach each other by these names alone. A record among the parameters only tells which one
// is meant: it may be older than what is stored.

type Subjects = SceneRoutes &
  CharacterRoutes &
  ChangeRoutes &
  InventoryRoutes &
  PictureRoutes &
  SettingRoutes &
  ShowRoutes

/** Each kind of record has a view, which opens inside the tab that leads to it. */
export type ViewRoutes = Subjects['views']

/** What each view calls the id of its record. */
export const recordIds = {
  SceneView: 'sceneId',
  CharacterView: 'episodicCharacterId',
  ActorView: 'episodicActorId',
  ChangeView: 'changeId',
  HaChangeView: 'haChangeId',
  MuChangeView: 'muChangeId',
  SetView: 'setId',
} as const satisfies { [View in keyof ViewRoutes]: keyof ViewRoutes[View] }

export type RootRoutes = {
  Main: undefined
  Auth: undefined
}

/** Of the signed-in area only one is there at a time. */
export type SwitchRoutes = {
  MainStack: undefined
  InitialSync: undefined
  Onboarding: undefined
}

export type ScenesRoutes = ViewRoutes & { Home: undefined }
export type SearchRoutes = ViewRoutes & { Home: undefined }

export type TabRoutes = {
  Home: undefined
  Scenes: NavigatorScreenParams<ScenesRoutes> | undefined
  Episodes: { episodicId: number }
  Help: undefined
  Search: NavigatorScreenParams<SearchRoutes> | undefined
}

export type HomeRoutes = ViewRoutes &
  Subjects['home'] & {
    HomeScreenNew: undefined
    Search: NavigatorScreenParams<SearchRoutes> | undefined
  }

/** Above the tabs, which they cover. */
export type MainRoutes = ViewRoutes & Subjects['forms'] & { BottomTabs: NavigatorScreenParams<TabRoutes> | undefined }

type Routes = AuthRoutes & OnboardingRoutes & CameraRoutes & MainRoutes & TabRoutes & Omit<HomeRoutes, keyof TabRoutes>

declare global {
  namespace ReactNavigation {
    interface RootParamList extends Routes {}
  }
}
