export * from './departingCharacters'
export * from './services'
