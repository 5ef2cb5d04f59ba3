export { AutoSaveTextInput } from './AutoSaveTextInput'
export { DepartmentNote } from './DepartmentNote'
export { useSavingOnLeave, useUnsavedText } from './useSavedText'
