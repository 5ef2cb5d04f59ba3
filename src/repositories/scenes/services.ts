import { read, write } from '../rows'
import { SceneRepository } from './sceneRepository'

export const getSceneById = read(SceneRepository, 'getSceneById')
export const getScenesByProductionIds = read(SceneRepository, 'getScenesByProductionIds')
export const getScenesForChangeView = read(SceneRepository, 'getScenesForChange')
export const getScenesForEpCharAndSelectedProds = read(SceneRepository, 'getScenesForEpCharAndSelectedProds')
export const getScenesForSetView = read(SceneRepository, 'getScenesForSetId')
export const getScenesRelatedToEpChar = read(SceneRepository, 'getScenesRelatedToEpChar')
export const getUnusedScenesForEpCharAndSelectedProds = read(SceneRepository, 'getUnusedScenesByEpCharAndSelectedProds')

export const UpdateScene = write(SceneRepository, 'updateScene')
