import { NotThereYet } from '../../cards/NotThereYet'
import { form, type ScreensOf } from '../../kit/createStack'
import type { InventoryRoutes } from '../../routes/inventory'

export const inventoryScreens: ScreensOf<InventoryRoutes> = {
  views: {
    SetView: NotThereYet,
  },
  home: {
    InventoryIndex: NotThereYet,
    SetIndex: NotThereYet,
  },
  forms: {
    InventoryForm: form(NotThereYet),
    SetPieceForm: form(NotThereYet),
    PropSceneForm: form(NotThereYet),
    CharPropForm: form(NotThereYet),
    CharCmEpItemForm: form(NotThereYet),
    ChangeItemForm: form(NotThereYet),
    VisibilityForm: form(NotThereYet),
    AddItemsToChangeForm: NotThereYet,
    AddItemsToCharacterForm: NotThereYet,
    AddPropsToCharacterForm: NotThereYet,
    AddPropsToCharacterSceneForm: NotThereYet,
    AddPropsToSceneForm: NotThereYet,
    AddSetPiecesToSetForm: NotThereYet,
  },
}
