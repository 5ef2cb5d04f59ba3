export * from './services'
export { SetRepository } from './setRepository'
