import { expect, test } from 'vitest'
import type { RootState } from '../rootReducer'
import { getSortScenes } from './sceneIndex'

test('scenes of an episode that is not selected stand in their place', () => {
  const productions = [101, 102, 103].map((api_id) => ({ api_id, episodic_id: 1, episode_num: String(api_id) }))
  const state = {
    episodics: { 1: { api_id: 1 } },
    selectedEpisodic: 1,
    productions: Object.fromEntries(productions.map((production) => [production.api_id, production])),
    selectedProductions: [102, 103],
  } as unknown as RootState
  const scenes = [103, 101, 102].map((id) => ({ api_id: id, prod_id: id, scene_number: `${id}.1` }))
  expect(getSortScenes(state)(scenes).map(({ prod_id }) => prod_id)).toEqual([101, 102, 103])
})
