export type { PropInScene, WornInScene } from './castRepository'
export { type SceneRecord, SceneRepository } from './sceneRepository'
export * from './services'
