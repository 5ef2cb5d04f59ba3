import type { EpisodicActor } from '../entities/people'
import type { EpisodicCharacter } from '../entities/scenesAndCharacters'
import type { OrderedField } from '../kit'
import type { SceneRecord } from '../repositories/scenes'

export interface CharacterRoutes {
  views: {
    CharacterView: { episodicCharacterId: number }
    ActorView: { episodicActorId: number }
  }
  home: {
    CharacterIndex: undefined
    ActorIndex: undefined
  }
  forms: {
    CharacterFormScreen: { episodicCharacterId: number }
    AddScenesToCharacterForm: { epChar: EpisodicCharacter }
    AddCharacterToSceneForm: { scene: SceneRecord }
    EditActorForm: {
      epActor: Pick<EpisodicActor, 'api_id' | 'first_name' | 'last_name'>
      orderedFields: OrderedField[]
    }
  }
}
