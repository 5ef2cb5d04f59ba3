export { hasNotes, NoteRepository, TEXT_COLUMNS, type NotingDepartment } from './noteRepository'
export { joinTexts } from './noteTexts'
export * from './services'
export * from './unsavedTexts'
