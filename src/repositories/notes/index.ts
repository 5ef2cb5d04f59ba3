export { hasNotes, NoteRepository, TEXT_COLUMNS, textOfNote, type NotingDepartment } from './noteRepository'
export { joinTexts } from './noteTexts'
export * from './services'
export * from './unsavedTexts'
