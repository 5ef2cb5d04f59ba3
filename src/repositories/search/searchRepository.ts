import type { EntityManager } from '../../localDatabase'

/** Keeps the search tables in step with the tables whose texts they copy. */
export class SearchRepository {
  constructor(readonly manager: EntityManager) {}

  /** After rows were added: local ids of those made here, server ids of those that came from the server. */
  async afterInsert(table: string, ids: readonly string[], apiIds: readonly number[]): Promise<void> {
    throw new Error(`Under construction: ${table} ${ids.length} ${apiIds.length}`)
  }

  async afterUpdate(table: string, id: string | null, apiId: number | null): Promise<void> {
    throw new Error(`Under construction: ${table} ${id} ${apiId}`)
  }

  /** The same for many rows at once. */
  async afterUpdates(table: string, apiIds: readonly number[]): Promise<void> {
    throw new Error(`Under construction: ${table} ${apiIds.length}`)
  }

  /** Before the row goes: some search rows are found through it. */
  async afterDelete(table: string, id: string | null, apiId: number | null): Promise<void> {
    throw new Error(`Under construction: ${table} ${id} ${apiId}`)
  }
}

export class CharactersSearchRepository {
  constructor(readonly manager: EntityManager) {}

  async afterEpCharUpdate(apiId: number): Promise<void> {
    throw new Error(`Under construction: ${apiId}`)
  }
}
