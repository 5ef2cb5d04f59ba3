import { NotThereYet } from '../../cards/NotThereYet'
import { form, type ScreensOf } from '../../kit/createStack'
import type { CharacterRoutes } from '../../routes/characters'

export const characterScreens: ScreensOf<CharacterRoutes> = {
  views: {
    CharacterView: NotThereYet,
    ActorView: NotThereYet,
  },
  home: {
    CharacterIndex: NotThereYet,
    ActorIndex: NotThereYet,
  },
  forms: {
    CharacterFormScreen: form(NotThereYet),
    AddScenesToCharacterForm: form(NotThereYet),
    AddCharacterToSceneForm: form(NotThereYet),
    EditActorForm: form(NotThereYet),
  },
}
