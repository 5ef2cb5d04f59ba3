import type { NotNull } from 'kysely'
import type { DateTime } from '../../entities/columnTransformers'
import { type EntityRecord, type StoredRow, toStored } from '../../entities/entity'
import { Scene } from '../../entities/script'
import type { Episodic } from '../../entities/shows'
import type { EntityManager } from '../../database'
import { randomUUID } from '../../platform/uuid'
import { isTraditionalEpisodic } from '../sql/characterNumbers'
import { getIntExtSelect, getSceneNumberSelect, parseShootDays, selectScenes } from '../sql/sceneNumbers'
import { changedBy } from '../../entities/stamps'

type SceneColumns = (typeof Scene)['columns']

/** A scene as lists show it. */
export interface SceneRecord extends Omit<StoredRow<SceneColumns>, 'api_id' | 'shoot_day'> {
  api_id: number
  shoot_day: DateTime | null
  scene_number: string | null
  /** "INT" or "EXT" of the location, not of the scene itself. */
  intExt: string
  location: string | null
}

/** The columns to change in the scene with this server id. */
export type SceneUpdates = EntityRecord<SceneColumns> & { api_id: number }

export class SceneRepository {
  constructor(readonly manager: EntityManager) {}

  /** Omitted scenes too, in no order. Those of a series carry its episode numbers. */
  async getScenesByProductionIds(
    productionIds: readonly number[],
    episodic: Episodic | null | undefined,
  ): Promise<SceneRecord[]> {
    const rows = await this.selectRecords()
      .$if(isTraditionalEpisodic(episodic), (query) => query.select('p.episode_num as episode_number'))
      .where('s.prod_id', 'in', productionIds)
      .execute()
    return parseShootDays(rows)
  }

  async getSceneById(sceneId: number): Promise<SceneRecord | null> {
    const rows = await this.selectRecords().where('s.api_id', '=', sceneId).limit(1).execute()
    return parseShootDays(rows)[0] ?? null
  }

  async updateScene(updates: SceneUpdates, userId: number): Promise<void> {
    const { id, date_created, ...values } = toStored(Scene, { ...updates, ...changedBy(userId) })
    const { numUpdatedRows } = await this.manager.db
      .updateTable('scenes')
      .set((eb) => ({ ...values, id: eb.fn.coalesce('id', eb.val(randomUUID())) }))
      .where('api_id', '=', updates.api_id)
      .executeTakeFirstOrThrow()
    if (!numUpdatedRows) throw new Error(`There is no scene ${updates.api_id}`)
  }

  private selectRecords() {
    return selectScenes(this.manager.db)
      .selectAll('s')
      .select((eb) => [
        getSceneNumberSelect(eb, 'e', 'p', 's').as('scene_number'),
        getIntExtSelect(eb, 'l').as('intExt'),
        'l.name as location',
      ])
      .$narrowType<{ api_id: NotNull }>()
  }
}
