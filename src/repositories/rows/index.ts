export { hasId, type RowId } from '../sql/references'
export { refuseAbsent } from './absence'
export { isSame, joinValues } from './joinedValues'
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
  type RowClass,
  takePlace,
} from './rows'
export { read, write } from './services'
