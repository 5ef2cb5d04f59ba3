import { Episodic } from '../../entities/shows'
import type { EntityManager } from '../../database'

export class EpisodicRepository {
  constructor(readonly manager: EntityManager) {}

  async listByUserId(userId: number): Promise<Episodic[]> {
    const rows = await this.manager.db
      .selectFrom('episodics')
      .selectAll()
      .where('api_id', 'in', (eb) => eb.selectFrom('permissions').select('episodic_id').where('user_id', '=', userId))
      .execute()
    return rows.map((row) => new Episodic(row))
  }
}
