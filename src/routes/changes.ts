import type { Change, HaChange, MuChange } from '../entities/departments/looks'
import type { EpisodicCharacter } from '../entities/scenesAndCharacters'
import type { OrderedField } from '../kit'
import type { SceneRecord, WornInScene } from '../repositories/scenes'
import type { SceneCharacter } from './scenes'

/** Whose change or look is added. */
interface NewLook {
  episodicCharacter?: EpisodicCharacter
  characters?: EpisodicCharacter[]
}

/** What a form for the use of a look in a scene is given. */
export interface LookInScene {
  character: SceneCharacter
  prodId: number | null
  scene: SceneRecord
  header: 'add' | 'edit'
}

export interface ChangeRoutes {
  views: {
    ChangeView: { changeId: string }
    HaChangeView: { haChangeId: string }
    MuChangeView: { muChangeId: string }
  }
  home: {
    ChangeIndex: undefined
    HaChangeIndex: undefined
    MuChangeIndex: undefined
  }
  forms: {
    AddChangeForm: NewLook
    AddHaChangeForm: NewLook
    AddMuChangeForm: NewLook
    EditChangeForm: { change: Change; episodicCharacter: EpisodicCharacter }
    EditHaChangeNumForm: { change: HaChange; episodicCharacter: EpisodicCharacter }
    EditMuChangeNumForm: { change: MuChange; episodicCharacter: EpisodicCharacter }
    EditHaChangeForm: { haChange: HaChange; orderedFields: OrderedField[] }
    EditMuChangeForm: { muChange: MuChange; orderedFields: OrderedField[] }
    ChangeSceneForm: LookInScene & { changeScene?: WornInScene<'CM'> }
    HaChangeSceneForm: LookInScene & { haChangeScene?: WornInScene<'HA'> }
    MuChangeSceneForm: LookInScene & { muChangeScene?: WornInScene<'MU'> }
  }
}
