export { getPrWrapBoxesForEpProp, listAll, listForEpisodic } from './services'
