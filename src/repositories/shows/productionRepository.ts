import { Production } from '../../entities/shows'
import type { EntityManager } from '../../database'
import { chunkArray } from '../sql/chunkArray'

export class ProductionRepository {
  constructor(readonly manager: EntityManager) {}

  async listByEpisodicIdAndUserId(episodicId: number, userId: number): Promise<Production[]> {
    const rows = await this.openTo(userId).where('episodic_id', '=', episodicId).execute()
    return rows.map((row) => new Production(row))
  }

  async listByUserId(userId: number): Promise<Production[]> {
    const rows = await this.openTo(userId).execute()
    return rows.map((row) => new Production(row))
  }

  async getProdsBySceneIds(sceneIds: readonly number[]): Promise<Production[]> {
    const productions = new Map<number, Production>()
    for (const ids of chunkArray(sceneIds)) {
      const rows = await this.manager.db
        .selectFrom('productions')
        .selectAll()
        .where('api_id', 'in', (eb) => eb.selectFrom('scenes').select('prod_id').where('api_id', 'in', ids))
        .execute()
      for (const row of rows) productions.set(row.api_id, new Production(row))
    }
    return [...productions.values()]
  }

  private openTo(userId: number) {
    return this.manager.db
      .selectFrom('productions')
      .selectAll()
      .where('api_id', 'in', (eb) => eb.selectFrom('prod_permissions').select('prod_id').where('user_id', '=', userId))
  }
}
