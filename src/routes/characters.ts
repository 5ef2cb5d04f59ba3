import type { EpisodicActor } from '../entities/people'
import type { EpisodicCharacter } from '../entities/scenesAndCharacters'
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
    EditActorForm: { epActor: EpisodicActor; orderedFields: string[] }
  }
}
