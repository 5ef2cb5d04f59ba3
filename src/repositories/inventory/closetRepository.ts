import type { EntityManager } from '../../database'
import type { Columns, EntityRecord, MobileCreatable } from '../../entities/entity'
import type { Picture } from '../../entities/pictures'
import { linkPictures } from '../pictures'
import type { RowId } from '../rows'
import { InventoryRepository, type Kind } from './inventoryRepository'

/** What a form saves: without an id it is new. */
export type FormFields<C extends Columns> = EntityRecord<C> & { id?: RowId | null }

export type Photos = readonly Pick<Picture, 'id'>[] | null

/** Costume items and props: characters have them in their closets. */
export class ClosetRepository<
  C extends Columns,
  Thing extends MobileCreatable,
  Tag extends 'episodic_item' | 'episodic_prop',
> extends InventoryRepository<C, Thing> {
  constructor(
    manager: EntityManager,
    kind: Kind<C, Thing>,
    private readonly tag: Tag,
  ) {
    super(manager, kind)
  }

  async updateAll(userId: number, ids: readonly RowId[], fields: EntityRecord<C>): Promise<void> {
    for (const id of ids) await this.change(userId, { ...fields, id })
  }

  getByEpCharId(epCharId: number) {
    return this.list(this.things().where('thing.episodic_character_id', '=', epCharId))
  }

  /** Things that another character has, or nobody. */
  getNotInCharClosetForEpCharId(episodicId: number, epCharId: number) {
    return this.list(this.ofShow(episodicId).where('thing.episodic_character_id', 'is not', epCharId))
  }

  /** Gives the thing and its links to the photos that waited for it, or neither when it is gone. */
  protected async save(episodicId: number, userId: number, fields: FormFields<C>, photos?: Photos) {
    const { id } = fields
    const thing = id ? await this.change(userId, { ...fields, id }) : await this.create(userId, fields, episodicId)
    const links = thing ? await linkPictures(this.manager, this.tag, thing, photos, userId) : []
    return [thing, links] as const
  }
}
