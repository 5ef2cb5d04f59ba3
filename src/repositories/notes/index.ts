export { NoteRepository } from './noteRepository'
export * from './services'
