import { NoteRepository } from '../notes'
import { read, write } from '../rows'
import { ActorRepository } from './actorRepository'

export const getEpisodicActor = read(ActorRepository, 'getActor')
export const getEpisodicActorById = read(ActorRepository, 'getById')
export const getEpisodicActorIdsForEpisodicId = read(ActorRepository, 'getEpisodicActorIdsForEpisodicId')

export const updateEpisodicActor = write(ActorRepository, 'update')

const saveNote = write(NoteRepository, 'save')

interface ActorNote<Payload> {
  episodicActorId: number
  episodicId: number
  userId: number
  payload: Payload
}

const saveNoteOf =
  (department: 'CM' | 'HA' | 'MU' | 'PR') =>
  ({ episodicActorId, episodicId, userId, payload }: ActorNote<Record<string, string | null>>) =>
    saveNote('actor', department, episodicActorId, { episodic_id: episodicId, ...payload }, userId)

export const saveCmEpisodicActorNote = saveNoteOf('CM')
export const saveHaEpisodicActorNote = saveNoteOf('HA')
export const saveMuEpisodicActorNote = saveNoteOf('MU')
export const savePrEpisodicActorNote = saveNoteOf('PR')
