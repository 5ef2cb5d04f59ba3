export { EntityManager, insertStatement, type RepositoryClass } from './entityManager'
export { entityIndex } from './entityIndex'
export {
  closeDb,
  deleteDb,
  getCustomRepository,
  getManager,
  onDatabaseWaiting,
  openDb,
  startTransaction,
} from './localDatabase'
export { sqlBatch } from './sqlBatch'
export type { Tables } from './tables'
