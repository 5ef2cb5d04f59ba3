export { hasId, type RowId } from '../sql/references'
export { addRow, changeRow, existing, findRow, type RowClass } from './rows'
export { read, write } from './services'
