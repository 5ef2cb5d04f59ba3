export { EntityManager, type RepositoryClass } from './entityManager'
export { type AnyEntity, entitiesByTable, entityIndex } from './entityIndex'
export { indexStatements, ownIndexes } from './indexes'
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
export { insertRow, updateRow } from './statements'
export type { Tables } from './tables'
