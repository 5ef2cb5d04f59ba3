import type { EntityManager } from '../../database'
import { EpisodicProp } from '../../entities/departments/inventory'
import { PropScene, PropSceneCharScene } from '../../entities/departments/inventoryLinks'
import { getSyncId } from '../../entities/entity'
import type { CharScene, Scene } from '../../entities/script'
import { DeletedRepository } from '../deletions'
import { addRow, findRow, hasId, type RowId } from '../rows'
import { selectCast } from '../sql/cast'
import { selectPropUses } from '../sql/inventoryUses'
import { refersToRow } from '../sql/references'

type Place = Pick<Scene, 'api_id' | 'prod_id'>

/** Which props are in which scenes, and which characters use them there. */
export class PropSceneRepository {
  constructor(readonly manager: EntityManager) {}

  /** Puts props into a scene. Those that are in it by now are passed over, and those that are gone. */
  async createAll(userId: number, { api_id, prod_id }: Place, propIds: readonly RowId[]): Promise<PropScene[]> {
    const created = []
    for (const id of propIds) {
      const prop = await findRow(this.manager, EpisodicProp, id)
      if (!prop || (await this.getBySceneAndEpPropId(api_id!, id))) continue
      const fields = { scene_id: api_id, prod_id, episodic_prop_id: prop.getSyncId() }
      created.push(await addRow(this.manager, PropScene, fields, userId))
    }
    return created
  }

  /** The same, and one of the scene's characters uses them there. */
  async createPropSceneCharScenes(
    userId: number,
    charId: RowId,
    scene: Place,
    propIds: readonly RowId[],
  ): Promise<void> {
    const charScene = await selectCast(this.manager.db)
      .select(['cs.id', 'cs.api_id'])
      .where('cs.scene_id', '=', scene.api_id)
      .where((eb) => hasId(eb, 'c', charId))
      .executeTakeFirst()
    if (!charScene) throw new Error('CharScene not found')
    await this.createAll(userId, scene, propIds)
    for (const id of propIds) {
      const propScene = await this.getBySceneAndEpPropId(scene.api_id!, id)
      if (propScene) await this.addUser(userId, propScene, charScene)
    }
  }

  /** Gives the link between the two, which it adds when there is none. */
  async addUser(
    userId: number,
    propScene: PropScene,
    charScene: Pick<CharScene, 'id' | 'api_id'>,
  ): Promise<PropSceneCharScene> {
    const found = await this.manager.db
      .selectFrom('prop_scene_char_scenes')
      .selectAll()
      .where(refersToRow('prop_scene_id', propScene))
      .where(refersToRow('char_scene_id', charScene))
      .executeTakeFirst()
    return found
      ? new PropSceneCharScene(found)
      : this.insertForCloneScene(userId, getSyncId(charScene), propScene.getSyncId(), propScene.prod_id)
  }

  insertForCloneScene(userId: number, char_scene_id: string, prop_scene_id: string, prod_id: number | null) {
    return addRow(this.manager, PropSceneCharScene, { char_scene_id, prop_scene_id, prod_id }, userId)
  }

  /** Takes a prop out of a scene. */
  async destroy(episodicId: number, userId: number, deletedPropScene: PropScene) {
    const propScene = (await findRow(this.manager, PropScene, deletedPropScene.id)) ?? deletedPropScene
    const deletions = new DeletedRepository(this.manager)
    const users = await deletions.destroyReferring(PropSceneCharScene, 'prop_scene_id', [propScene], userId)
    await deletions.destroyAll(PropScene, [propScene], userId, episodicId)
    return { deletedPropScene, deletedPropSceneCharScenes: users }
  }

  async getBySceneAndEpPropId(sceneId: number, propId: RowId): Promise<PropScene | null> {
    return (await this.getAll(sceneId, propId))[0] ?? null
  }

  /** Two devices may have put the same prop into the scene. */
  async getAll(sceneId: number, propId: RowId): Promise<PropScene[]> {
    const rows = await selectPropUses(this.manager.db)
      .selectAll('use')
      .where('use.scene_id', '=', sceneId)
      .where((eb) => hasId(eb, 'prop', propId))
      .execute()
    return rows.map((row) => new PropScene(row))
  }
}
