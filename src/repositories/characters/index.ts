export type { ListedCharacter } from './episodicCharacterRepository'
export * from './departures'
export * from './services'
