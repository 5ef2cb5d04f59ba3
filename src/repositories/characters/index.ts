export type { ListedCharacter } from './episodicCharacterRepository'
export { getEpCharsForEpisodic } from './services'
