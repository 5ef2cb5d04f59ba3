export { AutoSaveTextInput, NoteBox } from './AutoSaveTextInput'
export { DepartmentNote } from './DepartmentNote'
export { useSavingOnLeave, useSendingLeftTexts, useUnsavedText } from './useSavedText'
