export * from './services'
export * from './wrapBoxes'
