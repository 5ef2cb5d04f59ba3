import type { HomeRoutes, MainRoutes, OnboardingRoutes, ScenesRoutes, SearchRoutes } from '../kit/routes'
import { SceneIndexScreen } from '../scenes'
import { createStack, form } from './createStack'
import { HomeScreen } from './HomeScreen'
import { NotThereYet } from './NotThereYet'
import { BottomTabs } from './BottomTabs'

/** The views of the records, which open inside the tab that leads to them. */
const views = {
  SceneView: NotThereYet,
  CharacterView: NotThereYet,
  ActorView: NotThereYet,
  ChangeView: NotThereYet,
  HaChangeView: NotThereYet,
  MuChangeView: NotThereYet,
  SetView: NotThereYet,
}

const pictureScreens = { Carousel: form(NotThereYet), AddTags: form(NotThereYet) }
