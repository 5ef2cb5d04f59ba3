export { hasId, type RowId } from '../sql/references'
export { refuseAbsent } from './absence'
export {
  type Added,
  addRow,
  changeRow,
  existing,
  findRow,
  keepKnown,
  readKnown,
  refuseDeleted,
  type RowChanges,
  type RowClass,
} from './rows'
export { read, write } from './services'
