export { NoteRepository, type NotingDepartment } from './noteRepository'
export * from './services'
