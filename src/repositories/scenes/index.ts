export { type SceneRecord, SceneRepository } from './sceneRepository'
export * from './services'
