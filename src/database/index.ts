export { EntityManager, type RepositoryClass } from './entityManager'
export { type AnyEntity, entitiesByTable, entityIndex } from '../entities/entityIndex'
export { indexStatements, ownIndexes } from './indexes'
export {
  closeDb,
  deleteDb,
  getCustomRepository,
  getManager,
  onDatabaseChange,
  onDatabaseDamage,
  onDatabaseWaiting,
  openDb,
  setDbAside,
  startTransaction,
} from './openDatabase'
export { sqlBatch } from './sqlBatch'
export { insertRow, updateRow } from './statements'
export type { Tables } from './tables'
