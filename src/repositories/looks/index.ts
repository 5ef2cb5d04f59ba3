export * from './departingCharacters'
export type { OtherWorn } from './lookSceneRepository'
export * from './services'
