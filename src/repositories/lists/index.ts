export { listAll, type ListClass, listForEpisodic } from './services'
