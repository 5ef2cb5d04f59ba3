import { NoteRepository, type NotingDepartment } from '../notes'
import { read, write } from '../rows'
import { ActorRepository } from './actorRepository'

export const getEpisodicActor = read(ActorRepository, 'getActor')
export const getEpisodicActorById = read(ActorRepository, 'getById')
export const getEpisodicActorIdsForEpisodicId = read(ActorRepository, 'getEpisodicActorIdsForEpisodicId')

export const updateEpisodicActor = write(ActorRepository, 'update')

const saveNote = write(NoteRepository, 'save')

interface ActorNote {
  episodicActorId: number
  episodicId: number
  userId: number
  /** the columns to change, such as "cm_note" */
  payload: Record<string, string | null>
}

const saveNoteOf =
  (department: NotingDepartment) =>
  ({ episodicActorId, episodicId, userId, payload }: ActorNote) =>
    saveNote('actor', department, episodicActorId, { episodic_id: episodicId, ...payload }, userId)

export const saveCmEpisodicActorNote = saveNoteOf('CM')
export const saveHaEpisodicActorNote = saveNoteOf('HA')
export const saveMuEpisodicActorNote = saveNoteOf('MU')
export const savePrEpisodicActorNote = saveNoteOf('PR')
