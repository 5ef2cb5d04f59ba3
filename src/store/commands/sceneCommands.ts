import isEqual from 'fast-deep-equal/es6'
import { captureException } from '../../platform/reporting/errorReporting'
import { getSceneById, getScenesByProductionIds, type SceneRecord } from '../../repositories/scenes'
import { getSelectedEpisodic, getSelectedProductionIds } from '../lists/episodics'
import {
  type DayFilter,
  filterScenesIndex,
  getSortScenes,
  createFilterBy,
  saveSceneEditToDbSuccess,
  type SceneSortKey,
  sortScenesIndex,
  updateScenesIndex,
} from '../lists/sceneIndex'
import type { Command, RootState } from '../types'

/** Only the newest reading counts. */
let newestReading = 0

/** Lists the scenes of the selected productions but for omitted ones. */
export const getScenesFromDb = (): Command<Promise<void>> => async (dispatch, getState) => {
  const asked = getState()
  const episodic = getSelectedEpisodic(asked)
  if (!episodic) return
  const reading = ++newestReading
  const scenes = await getScenesByProductionIds(getSelectedProductionIds(asked), episodic)
  const state = getState()
  if (reading !== newestReading || state.selectedProductions !== asked.selectedProductions) return
  const sorted = sort(state, scenes)
  const listed = sorted.filter((scene) => !scene.omit)
  // A record that is as it was stays the same object: its row isn't drawn anew.
  const records = sorted.map((scene) => {
    const former = state.scenesById[scene.api_id!]
    return [scene.api_id, isEqual(former, scene) ? former : scene]
  })
  dispatch(
    updateScenesIndex({
      scenesById: { ...state.scenesById, ...Object.fromEntries(records) },
      ids: idsOf(listed),
      filteredIds: idsOf(listed.filter(createFilterBy(state.sceneIndex.filterBy))),
    }),
  )
}

/** After a scene was saved: the list shows it as it is now before it reads all scenes again. */
export const listSavedScene =
  (sceneId: number): Command<Promise<void>> =>
  async (dispatch) => {
    try {
      const scene = await getSceneById(sceneId)
      if (!scene) return
      // Lists of a series have the number of the episode there.
      const { episode_number: _, ...saved } = scene
      dispatch(saveSceneEditToDbSuccess(saved))
    } catch (error) {
      captureException(error)
    }
  }

export const sortSceneIndex =
  (sortBy: SceneSortKey): Command =>
  (dispatch, getState) => {
    const state = getState()
    const scenes = sort(state, recordsOf(state), sortBy)
    const filtered = scenes.filter(createFilterBy(state.sceneIndex.filterBy))
    dispatch(sortScenesIndex({ sortBy, ids: idsOf(scenes), filteredIds: idsOf(filtered) }))
  }

export const filterSceneIndex =
  (filterBy: DayFilter): Command =>
  (dispatch, getState) => {
    const state = getState()
    const scenes = recordsOf(state).filter(createFilterBy(filterBy))
    dispatch(filterScenesIndex({ filterBy, filteredIds: idsOf(scenes) }))
  }

const sort = (state: RootState, scenes: readonly SceneRecord[], sortBy = state.sceneIndex.sortBy) =>
  getSortScenes(state)(scenes, sortBy, state.sceneIndex.sortOrder)

const idsOf = (scenes: readonly SceneRecord[]) => scenes.map((scene) => scene.api_id!)

const recordsOf = ({ scenesById, sceneIndex }: RootState) => sceneIndex.ids.flatMap((id) => scenesById[id] ?? [])
