import type { EpisodicItem, EpisodicProp, SetPiece } from '../entities/departments/inventory'
import type { Change } from '../entities/departments/looks'
import type { Set } from '../entities/departments/sets'
import type { EntityRecord } from '../entities/entity'
import type { EpisodicCharacter } from '../entities/scenesAndCharacters'
import type { PropInScene, SceneRecord } from '../repositories/scenes'
import type { SceneViewTabs } from '../store/choices/viewChoices'
import type { SceneCharacter } from './scenes'

/** A costume change whose items are seen to. */
type ChangeOfCharacter = Pick<Change, 'id' | 'api_id' | 'prod_id' | 'char_id' | 'change_num'> & {
  episodic_character_id: number | null
}

export interface InventoryRoutes {
  views: {
    SetView: { setId: number }
  }
  home: {
    InventoryIndex: undefined
    SetIndex: undefined
  }
  forms: {
    /** An empty `inventoryId` for a new item; `department` is a department id. */
    InventoryForm: { inventoryId: string; department: number }
    SetPieceForm: { setPieceId?: string; set?: Set; addNew?: boolean; hideExistingSetProps?: boolean }
    PropSceneForm: {
      propScene?: PropInScene
      epProp?: EntityRecord<(typeof EpisodicProp)['columns']>
      scene: SceneRecord
      char?: SceneCharacter
      tab?: SceneViewTabs
      hideExistingProps?: boolean
    }
    CharPropForm: { epProp?: EpisodicProp; epChar: EpisodicCharacter }
    CharCmEpItemForm: { epItem?: EpisodicItem; epChar: EpisodicCharacter }
    ChangeItemForm: { epItem?: Pick<EpisodicItem, 'id'>; change: ChangeOfCharacter }
    VisibilityForm: { department: number; field?: string; value?: unknown; ignoreFields?: string[] }
    AddItemsToChangeForm: { change: ChangeOfCharacter }
    AddItemsToCharacterForm: { epChar: EpisodicCharacter }
    AddPropsToCharacterForm: { epChar: EpisodicCharacter }
    AddPropsToCharacterSceneForm: { char: SceneCharacter; scene: SceneRecord }
    AddPropsToSceneForm: { scene: SceneRecord }
    AddSetPiecesToSetForm: { set: Set; setPieces: SetPiece[] }
  }
}
