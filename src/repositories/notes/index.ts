export {
  forgetLostNotes,
  getLostNotes,
  keepLostNote,
  type LostNote,
  MAY_HAVE_ARRIVED,
  READ_BY_OTHERS,
  UnsentNotes,
} from './lostNotes'
export { dateFirstNotes, JoinedNotes } from './joinedNotes'
export { NoteRepository } from './noteRepository'
export { hasNotes, NOTE_TABLES, type NotingDepartment, TEXT_COLUMNS, textOfNote } from './noteTables'
export { getThingName, type NotedThing } from './things'
export * from './services'
export * from './unsavedTexts'
