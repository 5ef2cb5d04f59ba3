import type { EpisodicActor } from '../entities/people'
import type { EpisodicCharacter } from '../entities/scenesAndCharacters'
import type { NamedScene } from './scenes'

/** A character of the show as headers name it. */
export type NamedCharacter = Pick<EpisodicCharacter, 'char_num' | 'first_name' | 'is_primary'> & { api_id: number }

/** What is edited of an actor, by the card that shows it. */
export type ActorFields = 'fitting' | 'contact' | 'sizes' | 'info'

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
    AddScenesToCharacterForm: { epChar: NamedCharacter }
    AddCharacterToSceneForm: { scene: NamedScene }
    EditActorForm: { epActor: Pick<EpisodicActor, 'api_id' | 'first_name' | 'last_name'>; fields: ActorFields }
  }
}
