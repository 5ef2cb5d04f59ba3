export { hasNotes, NoteRepository, TEXT_COLUMNS, textOfNote, type NotingDepartment } from './noteRepository'
export { joinTexts, leaveOutKnown } from './noteTexts'
export * from './services'
export * from './unsavedTexts'
