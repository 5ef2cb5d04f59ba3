import type { Columns, EntityRecord, MobileCreatable } from '../../entities/entity'
import type { RowId } from '../rows'
import { InventoryRepository } from './inventoryRepository'

/** Costume items and props: characters have them in their closets. */
export class ClosetRepository<
  C extends Columns,
  Thing extends MobileCreatable,
  Tag extends 'episodic_item' | 'episodic_prop',
> extends InventoryRepository<C, Thing, Tag> {
  /** Tells which of them are gone. */
  async updateAll(userId: number, ids: readonly RowId[], fields: EntityRecord<C>): Promise<{ gone: RowId[] }> {
    const gone = []
    for (const id of ids) if (!(await this.change(userId, { ...fields, id }))) gone.push(id)
    return { gone }
  }

  getByEpCharId(epCharId: number) {
    return this.list(this.things().where('thing.episodic_character_id', '=', epCharId))
  }

  /** Things that nobody has. */
  getUnassigned(episodicId: number) {
    return this.list(this.ofShow(episodicId).where('ec.api_id', 'is', null))
  }

  /** Things that another character has, or nobody. */
  getNotInCharClosetForEpCharId(episodicId: number, epCharId: number) {
    return this.list(this.ofShow(episodicId).where('thing.episodic_character_id', 'is not', epCharId))
  }
}
