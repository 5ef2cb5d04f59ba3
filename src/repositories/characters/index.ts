export type { ListedCharacter } from './episodicCharacterRepository'
export * from './services'
