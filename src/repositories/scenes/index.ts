export type { PropInScene, WornInScene } from './castRepository'
export { type CharacterSceneLinks, getSceneViewCharactersTabData, type SceneLinks } from './sceneCharacters'
export { type SceneRecord, SceneRepository } from './sceneRepository'
export * from './services'
