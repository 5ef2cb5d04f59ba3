import { NotThereYet } from '../../cards/NotThereYet'
import { form, type ScreensOf } from '../../kit/createStack'
import type { CharacterRoutes } from '../../routes/characters'
import { ActorViewScreen } from './actor/ActorViewScreen'
import { EditActorForm } from './actor/EditActorForm'
import { ActorIndexScreen } from './actor/ActorIndexScreen'
import { CharacterIndexScreen } from './CharacterIndexScreen'
import { AddCharacterToSceneForm } from './forms/AddCharacterToSceneForm'
import { AddScenesToCharacterForm } from './forms/AddScenesToCharacterForm'
import { CharacterFormScreen } from './forms/CharacterFormScreen'

export const characterScreens: ScreensOf<CharacterRoutes> = {
  views: {
    CharacterView: NotThereYet,
    ActorView: ActorViewScreen,
  },
  home: {
    CharacterIndex: CharacterIndexScreen,
    ActorIndex: ActorIndexScreen,
  },
  forms: {
    CharacterFormScreen: form(CharacterFormScreen),
    AddScenesToCharacterForm: form(AddScenesToCharacterForm),
    AddCharacterToSceneForm: form(AddCharacterToSceneForm),
    EditActorForm: form(EditActorForm),
  },
}
