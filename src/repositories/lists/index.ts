export { getPrWrapBoxesForEpProp, listAll, type ListClass, listForEpisodic } from './services'
