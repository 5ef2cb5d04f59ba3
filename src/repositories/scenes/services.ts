import { startTransaction } from '../../database'
import { getSyncId } from '../../entities/entity'
import { ScriptLocation } from '../../entities/scenesAndCharacters'
import { findRow, read, write } from '../rows'
import { CharactersSearchRepository } from '../search'
import { CastRepository } from './castRepository'
import { findOrAddLocation } from '../scriptLocations'
import { SceneRepository, type SceneUpdates } from './sceneRepository'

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

export const UpdateScene = write(SceneRepository, 'updateScene')

interface SceneEdit {
  /** What the user has changed, with the scene's id. */
  changes: SceneUpdates
  /** The name as the form showed it, in capitals. */
  shownName: string
  /** What the user has changed of the location. */
  place: { name?: string; int_ext?: number | null }
  episodicId: number
}

/** Saves a scene and the location that it needs together. */
export const saveSceneEdit = ({ changes, shownName, place, episodicId }: SceneEdit, userId: number) =>
  startTransaction(async (manager) => {
    const scenes = new SceneRepository(manager)
    const stored = await scenes.getSceneById(changes.api_id)
    const updates = { ...changes }
    if (place.name !== undefined || place.int_ext !== undefined) {
      const former = await findRow(manager, ScriptLocation, stored?.scene_location_id)
      const { name = former?.name?.trim().toUpperCase() ?? '', int_ext = former?.int_ext ?? null } = place
      const location = await findOrAddLocation(manager, { name, int_ext }, episodicId, userId)
      Object.assign(updates, { scene_location_id: getSyncId(location), int_ext })
    }
    if (stored?.name?.toUpperCase() === shownName) updates.name ??= shownName
    await scenes.updateScene(updates, userId)
  })
