export { DeletedRepository } from './deletedRepository'
