export { addRow, changeRow, findRow, hasId, type RowClass, type RowId } from './rows'
export { read, write } from './services'
