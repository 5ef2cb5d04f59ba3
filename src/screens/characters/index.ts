import { form, type ScreensOf } from '../../kit/createStack'
import type { CharacterRoutes } from '../../routes/characters'
import { ActorViewScreen } from './actor/ActorViewScreen'
import { EditActorForm } from './actor/EditActorForm'
import { ActorIndexScreen } from './actor/ActorIndexScreen'
import { CharacterIndexScreen } from './CharacterIndexScreen'
import { AddCharacterToSceneForm } from './forms/AddCharacterToSceneForm'
import { AddScenesToCharacterForm } from './forms/AddScenesToCharacterForm'
import { CharacterFormScreen } from './forms/CharacterFormScreen'
import { CharacterViewScreen } from './view/CharacterViewScreen'

export const characterScreens: ScreensOf<CharacterRoutes> = {
  views: {
    CharacterView: CharacterViewScreen,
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
