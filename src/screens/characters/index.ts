import { NotThereYet } from '../../cards/NotThereYet'
import { form, type ScreensOf } from '../../kit/createStack'
import type { CharacterRoutes } from '../../routes/characters'
import { ActorIndexScreen } from './ActorIndexScreen'
import { CharacterIndexScreen } from './CharacterIndexScreen'

export const characterScreens: ScreensOf<CharacterRoutes> = {
  views: {
    CharacterView: NotThereYet,
    ActorView: NotThereYet,
  },
  home: {
    CharacterIndex: CharacterIndexScreen,
    ActorIndex: ActorIndexScreen,
  },
  forms: {
    CharacterFormScreen: form(NotThereYet),
    AddScenesToCharacterForm: form(NotThereYet),
    AddCharacterToSceneForm: form(NotThereYet),
    EditActorForm: form(NotThereYet),
  },
}
