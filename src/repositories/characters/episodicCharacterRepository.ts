import type { StoredRow } from '../../entities/entity'
import type { EpisodicCharacter } from '../../entities/script'
import type { EntityManager } from '../../database'
import { getEpisodicCharNumSelect } from '../sql/characterNumbers'

/** A character of a show, its number as lists show it. */
export type ListedCharacter = StoredRow<(typeof EpisodicCharacter)['columns']>

export class EpisodicCharacterRepository {
  constructor(readonly manager: EntityManager) {}

  async getForEpisodic(episodicId: number): Promise<ListedCharacter[]> {
    return this.manager.db
      .selectFrom('episodic_characters as ec')
      .selectAll()
      .select((eb) => getEpisodicCharNumSelect(eb, 'ec').as('char_num'))
      .where('episodic_id', '=', episodicId)
      .execute()
  }

  /** The characters of all shows. */
  async getAllForLogging() {
    return this.manager.db
      .selectFrom('episodic_characters')
      .select(['api_id', 'char_num', 'episodic_id', 'first_name'])
      .execute()
  }
}
