import { form, type ScreensOf, withoutSwipeBack } from '../../kit/createStack'
import type { InventoryRoutes } from '../../routes/inventory'
import { InventoryForm } from './forms/InventoryForm'
import { SetPieceForm } from './forms/SetPieceForm'
import { PropSceneForm } from './forms/PropSceneForm'
import { CharPropForm } from './forms/CharPropForm'
import { CharCmEpItemForm } from './forms/CharCmEpItemForm'
import { ChangeItemForm } from './forms/ChangeItemForm'
import { InventoryIndexScreen } from './lists/InventoryIndexScreen'
import { SetIndexScreen } from './lists/SetIndexScreen'
import { AddExistingForm } from './pickers/AddExistingForm'
import { SetViewScreen } from './set/SetViewScreen'
import { VisibilityFormFieldsScreen } from './forms/VisibilityFormFieldsScreen'

export const inventoryScreens: ScreensOf<InventoryRoutes> = {
  views: {
    SetView: SetViewScreen,
  },
  home: {
    InventoryIndex: InventoryIndexScreen,
    SetIndex: SetIndexScreen,
  },
  forms: {
    InventoryForm: form(InventoryForm),
    SetPieceForm: form(SetPieceForm),
    PropSceneForm: form(PropSceneForm),
    CharPropForm: form(CharPropForm),
    CharCmEpItemForm: form(CharCmEpItemForm),
    ChangeItemForm: form(ChangeItemForm),
    VisibilityForm: form(VisibilityFormFieldsScreen),
    AddItemsToChangeForm: withoutSwipeBack(AddExistingForm),
    AddItemsToCharacterForm: withoutSwipeBack(AddExistingForm),
    AddPropsToCharacterForm: withoutSwipeBack(AddExistingForm),
    AddPropsToCharacterSceneForm: form(AddExistingForm),
    AddPropsToSceneForm: withoutSwipeBack(AddExistingForm),
    AddSetPiecesToSetForm: withoutSwipeBack(AddExistingForm),
  },
}
