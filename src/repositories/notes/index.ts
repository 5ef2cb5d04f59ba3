export { hasNotes, NoteRepository, TEXT_COLUMNS, type NotingDepartment } from './noteRepository'
export * from './services'
export * from './unsavedTexts'
