export type { ActorRecord } from './actorRepository'
export * from './services'
