export { CharactersSearchRepository, SearchRepository } from './searchRepository'
