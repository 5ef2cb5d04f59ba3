export { hasId, type RowId } from '../sql/references'
export { refuseAbsent } from './absence'
export {
  type Added,
  addRow,
  changeRow,
  existing,
  findRow,
  keepAnswered,
  keepKnown,
  MAY_HAVE_ARRIVED,
  READ_BY_OTHERS,
  readKnown,
  refuseDeleted,
  type RowChanges,
  takePlace,
  type RowClass,
} from './rows'
export { read, write } from './services'
