export type { SceneRecord } from './sceneRepository'
export { getSceneById, getScenesByProductionIds, UpdateScene } from './services'
