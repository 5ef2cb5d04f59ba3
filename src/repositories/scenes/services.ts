import { read, write } from '../rows'
import { CharactersSearchRepository } from '../search'
import { CastRepository } from './castRepository'
import { SceneRepository } from './sceneRepository'

export const getCharactersByEpCharIdsForProductionOfScene = read(
  CastRepository,
  'getCharactersByEpCharIdsForProductionOfScene',
)
export const getCharacterViewScenesData = read(CastRepository, 'getCharacterViewScenesData')
export const getSceneById = read(SceneRepository, 'getSceneById')
export const getScenesByProductionIds = read(SceneRepository, 'getScenesByProductionIds')
export const getScenesForChangeView = read(SceneRepository, 'getScenesForChange')
export const getScenesForEpCharAndSelectedProds = read(SceneRepository, 'getScenesForEpCharAndSelectedProds')
export const getScenesForSetView = read(SceneRepository, 'getScenesForSetId')
export const getScenesRelatedToEpChar = read(SceneRepository, 'getScenesRelatedToEpChar')
export const getSceneViewPrincipalsData = read(CastRepository, 'getSceneViewPrincipalsData')
export const getUnusedCharactersForSceneView = read(CharactersSearchRepository, 'getUnusedCharactersForSceneView')
export const getUnusedScenesForEpCharAndSelectedProds = read(SceneRepository, 'getUnusedScenesByEpCharAndSelectedProds')

export const saveSceneEdit = write(SceneRepository, 'saveEdit')
export const UpdateScene = write(SceneRepository, 'updateScene')
