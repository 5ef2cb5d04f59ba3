export { CharactersSearchRepository } from './charactersSearch'
export * from './recentResults'
export { SearchRepository } from './searchRepository'
export * from './services'
