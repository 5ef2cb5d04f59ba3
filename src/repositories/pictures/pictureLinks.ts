import type { EntityManager } from '../../database'
import { getSyncId } from '../../entities/entity'
import { Picture } from '../../entities/pictures'
import { DeletedRepository } from '../deletions'
import { addRow, findRow } from '../rows'
import { type KnownIds, refersToRow } from '../sql/references'
import { linkOf, type TAG_KINDS, type TagType } from './tagKinds'

/** A thing that photos show, as it is stored now. */
export interface TaggedThing extends KnownIds {
  prod_id?: number | null
  episodic_id?: number | null
}

/** The row that ties a photo to a thing. */
type LinkOf<T extends TagType> = InstanceType<(typeof TAG_KINDS)[T]['Link']>

interface LinkFields {
  main_photo?: number | null
  establishing?: number | null
}

/** Things that only the server makes are referred to by its number. */
const referenceTo = (type: TagType, thing: TaggedThing) =>
  linkOf(type).Link.columns[linkOf(type).column].kind === 'varchar'
    ? getSyncId(thing as { id: string; api_id: number | null })
    : thing.api_id

/** Gives the link between the two, which it adds when there is none. Both are as they are stored now. */
export async function linkPicture<T extends TagType>(
  manager: EntityManager,
  type: T,
  thing: TaggedThing,
  picture: Picture,
  userId: number,
  fields: LinkFields = {},
): Promise<LinkOf<T>> {
  const { Link, column } = linkOf(type)
  const found = await manager.db
    .selectFrom(Link.table)
    .selectAll()
    .where(refersToRow('picture_id', picture))
    .where(refersToRow(column, thing))
    .executeTakeFirst()
  const { prod_id, episodic_id } = thing
  const link = found
    ? new Link(found)
    : await addRow(
        manager,
        Link,
        {
          picture_id: picture.getSyncId(),
          [column]: referenceTo(type, thing),
          prod_id,
          episodic_id,
          ...fields,
        } as object,
        userId,
      )
  return link as LinkOf<T>
}

/** Ties photos to a thing that has been saved after they were taken. Photos that are gone meanwhile are passed over. */
export async function linkPictures<T extends TagType>(
  manager: EntityManager,
  type: T,
  thing: TaggedThing,
  pictures: readonly Pick<Picture, 'id'>[] | null | undefined,
  userId: number,
  fields?: LinkFields,
): Promise<LinkOf<T>[]> {
  const links = []
  for (const { id } of pictures ?? []) {
    const picture = await findRow(manager, Picture, id)
    if (picture) links.push(await linkPicture(manager, type, thing, picture, userId, fields))
  }
  return links
}

/** Unties all photos from things that are about to go. The photos stay. */
export async function unlinkPictures(
  manager: EntityManager,
  type: TagType,
  things: readonly TaggedThing[],
  userId: number,
): Promise<void> {
  const { Link, column } = linkOf(type)
  await new DeletedRepository(manager).destroyReferring(Link, column, things, userId)
}
