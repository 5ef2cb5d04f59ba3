import type { Episodic } from '../../entities/shows'
import { getCustomRepository, startTransaction } from '../../database'
import { SearchRepository } from '../search'
import { type SceneRecord, SceneRepository, type SceneUpdates } from './sceneRepository'

export async function getSceneById(sceneId: number): Promise<SceneRecord | null> {
  return (await getCustomRepository(SceneRepository)).getSceneById(sceneId)
}

export async function getScenesByProductionIds(
  productionIds: readonly number[],
  episodic: Episodic | null | undefined,
): Promise<SceneRecord[]> {
  return (await getCustomRepository(SceneRepository)).getScenesByProductionIds(productionIds, episodic)
}

/** Fails when the device has no such scene. */
export function UpdateScene(updates: SceneUpdates, userId: number): Promise<void> {
  return startTransaction(async (manager) => {
    await manager.getCustomRepository(SceneRepository).updateScene(updates, userId)
    await manager.getCustomRepository(SearchRepository).afterUpdate('scenes', null, updates.api_id)
  })
}
