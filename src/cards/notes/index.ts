export { AutoSaveTextInput, NoteBox } from './AutoSaveTextInput'
export { DepartmentNote } from './DepartmentNote'
export { useTellingLostNotes } from './useTellingLostNotes'
export { useSavingOnLeave, useSendingLeftTexts, useUnsavedText } from './useSavedText'
