import dayjs from 'dayjs'
import isEqual from 'fast-deep-equal/es6'
import { captureException } from '../../platform/reporting/errorReporting'
import { getSceneById, getScenesByProductionIds, type SceneRecord } from '../../repositories/scenes'
import { getSelectedEpisodic, getSelectedProductionIds } from '../lists/episodics'
import {
  type DayFilter,
  filterScenesIndex,
  getSortScenes,
  saveSceneEditToDbSuccess,
  type SceneSortKey,
  sortScenesIndex,
  updateScenesIndex,
} from '../lists/sceneIndex'
import type { Command, RootState } from '../types'

/** Only the newest reading counts. */
let newestReading = 0
/** What a search has found: then nothing else is listed. */
let found: readonly number[] | null = null

/** Lists the scenes of the selected productions but for omitted ones, or what a search has found among them. */
export const getScenesFromDb = (): Command<Promise<void>> => async (dispatch, getState) => {
  const asked = getState()
  const episodic = getSelectedEpisodic(asked)
  if (!episodic) return
  const reading = ++newestReading
  try {
    const scenes = await getScenesByProductionIds(getSelectedProductionIds(asked), episodic)
    const state = getState()
    if (reading !== newestReading || state.selectedProductions !== asked.selectedProductions) return
    const sorted = sort(state, scenes)
    const listed = sorted.filter((scene) => (found ? found.includes(scene.api_id) : !scene.omit))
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
  } catch (error) {
    captureException(error)
  }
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

/** Lists what a search has found, omitted scenes too. Null ends the search. */
export const listFoundScenes =
  (ids: readonly number[] | null): Command =>
  (dispatch, getState) => {
    if (ids === found) return
    found = ids
    if (ids) dispatch(sortSceneIndex(getState().sceneIndex.sortBy, ids))
    else void dispatch(getScenesFromDb())
  }

export const sortSceneIndex =
  (sortBy: SceneSortKey, ids?: readonly number[]): Command =>
  (dispatch, getState) => {
    const state = getState()
    const scenes = sort(state, recordsOf(state, ids ?? state.sceneIndex.ids), sortBy)
    const filtered = scenes.filter(createFilterBy(state.sceneIndex.filterBy))
    dispatch(sortScenesIndex({ sortBy, ids: idsOf(scenes), filteredIds: idsOf(filtered) }))
  }

export const filterSceneIndex =
  (filterBy: DayFilter): Command =>
  (dispatch, getState) => {
    const state = getState()
    const scenes = recordsOf(state, state.sceneIndex.ids).filter(createFilterBy(filterBy))
    dispatch(filterScenesIndex({ filterBy, filteredIds: idsOf(scenes) }))
  }

const DAY = 86_400_000
const DAYS: Record<DayFilter, number> = { yesterday: -1, today: 0, tomorrow: 1 }

/** Shoot days are dates, kept in UTC; today is what the device's clock says. */
function createFilterBy(filterBy: DayFilter): (scene: SceneRecord) => boolean {
  const midnight = Date.parse(dayjs().add(DAYS[filterBy], 'day').format('YYYY-MM-DD'))
  // Each reading asks this of all scenes: writing their days out took as long as the rest.
  return ({ shoot_day }) => Math.floor(Number(shoot_day) / DAY) === midnight / DAY
}

const sort = (state: RootState, scenes: readonly SceneRecord[], sortBy = state.sceneIndex.sortBy) =>
  getSortScenes(state)(scenes, sortBy, state.sceneIndex.sortOrder)

const idsOf = (scenes: readonly SceneRecord[]) => scenes.map((scene) => scene.api_id!)

/** A search may find a scene that has come with a sync since the list was read. */
const recordsOf = ({ scenesById }: RootState, ids: readonly number[]) => ids.flatMap((id) => scenesById[id] ?? [])
