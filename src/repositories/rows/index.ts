export { addRow, changeRow, findRow, hasId, type RowId } from './rows'
export { read, write } from './services'
