import { ScriptLocation } from '../../entities/scenesAndCharacters'
import { type EntityManager, startTransaction } from '../../database'
import { listForEpisodic } from '../lists'
import { createdBy } from '../../entities/stamps'

type LocationFields = Partial<Pick<ScriptLocation, 'name' | 'int_ext'>>

export const scriptLocationService = {
  getAllScriptLocations: (episodicId: number) => listForEpisodic(ScriptLocation, episodicId),

  /** The locations once everything that was written before is there. */
  getScriptLocationsByEpisodicId: (episodicId: number) =>
    startTransaction((manager) =>
      manager.db
        .selectFrom('script_locations')
        .select(['id', 'api_id', 'name'])
        .where('episodic_id', '=', episodicId)
        .execute(),
    ),

  create: (userId: number, fields: LocationFields, episodicId: number) =>
    startTransaction((manager) => add(manager, userId, fields, episodicId)),

  /** Gives the show's location of this name and code, which it adds when there is none. */
  updateScriptLocation: (intExt: number | null, userId: number, name: string, episodicId: number) =>
    startTransaction(async (manager) => {
      const found = await manager.db
        .selectFrom('script_locations')
        .selectAll()
        .where('episodic_id', '=', episodicId)
        .where('name', '=', name)
        .where('int_ext', 'is', intExt)
        .executeTakeFirst()
      return found ? new ScriptLocation(found) : add(manager, userId, { name, int_ext: intExt }, episodicId)
    }),
}

const add = (manager: EntityManager, userId: number, fields: LocationFields, episodicId: number) =>
  manager.save(new ScriptLocation({ ...fields, episodic_id: episodicId, ...createdBy(userId) }))
