import { Deleted } from '../../entities/syncRecords'
import { type SyncedType, TYPES_BY_CLASS_NAME } from '../../entities/exchangedTypes'
import type { EntityManager } from '../../database'
import { SearchRepository } from '../search'

/** A row that is gone. The show or the production tells whom the deletion concerns. */
interface DeletedRow {
  id: string
  api_id: number | null
  prod_id?: number | null
  episodic_id?: number | null
}

interface Deletion {
  /** the server id of the deleted row */
  thing_id: number
  deleted_by: number
  prod_id?: number | null
  episodic_id?: number | null
}

/** Deletes rows and keeps a log of those that the server knows, for the next synchronisation. */
export class DeletedRepository {
  constructor(readonly manager: EntityManager) {}

  /** Gives the rows as they were last. `byProduction` logs their production, else their show is logged. */
  async destroyAll(
    className: string,
    ids: readonly string[],
    userId: number,
    byProduction: boolean,
  ): Promise<DeletedRow[]> {
    if (ids.length === 0) return []
    const { tableName } = typeOf(className)
    const { db } = this.manager
    // The compiler knows this table for all: each has the ids, and one of the two others.
    const table = tableName as 'pictures'
    const rows: DeletedRow[] = await db
      .selectFrom(table)
      .select(['id', 'api_id', byProduction ? 'prod_id' : 'episodic_id'])
      .where('id', 'in', ids)
      .execute()
    const search = this.manager.getCustomRepository(SearchRepository)
    for (const { id } of rows) await search.afterDelete(tableName, id, null)
    await db.deleteFrom(table).where('id', 'in', ids).execute()
    for (const { api_id, prod_id, episodic_id } of rows) {
      if (api_id) await this.create(className, { thing_id: api_id, deleted_by: userId, prod_id, episodic_id })
    }
    return rows
  }

  /** For a row that the caller has deleted. */
  create(className: string, deletion: Deletion): Promise<Deleted> {
    return this.manager.save(new Deleted({ ...deletion, type_id: typeOf(className).id }))
  }
}

function typeOf(className: string): SyncedType {
  const type = TYPES_BY_CLASS_NAME.get(className)
  if (!type) throw new Error(`Nothing of the kind ${className} is synchronised`)
  return type
}
