export { CharacterNumber } from './CharacterNumber'
export { type ChipRecord, EntityChip } from './chips'
export { EntityHeader } from './EntityHeader'
export { RecentChip } from './RecentChip'
export { PlaceTitle } from './PlaceTitle'
export { notForSetsAlone, RecordView, withDepartment } from './RecordView'
export { ScriptDayScriptDateRow } from './ScriptDayScriptDateRow'
export { Picture } from './pictures'
export { AddRow } from './AddRow'
export { CardRow, CardRowTitle } from './CardRow'
export { CardWithEntityPreviews } from './characters/CardWithEntityPreviews'
export { CharacterTitle } from './characters/CharacterTitle'
export { CharacterPreviews } from './characters/CharacterPreviews'
export { EntityPreview } from './characters/EntityPreview'
export { InventorySectionList } from './inventory/InventorySectionList'
export { withPictures } from './inventory/pictureMap'
export { Placeholder } from './Placeholder'
export { useRemoveSetPieceSet } from './inventory/useRemoveSetPieceSet'
export { useRemoval } from './useRemoval'
export { SyncFooter } from './SyncFooter'
export {
  AutoSaveTextInput,
  DepartmentNote,
  NoteBox,
  useSavingOnLeave,
  useSendingLeftTexts,
  useTellingLostNotes,
  useUnsavedText,
} from './notes'
