import { type EntityManager, startTransaction } from '../../database'
import { PropSceneCharScene } from '../../entities/departments/inventoryLinks'
import { Character, CharScene, type EpisodicCharacter } from '../../entities/script'
import { DeletedRepository } from '../deletions'
import { destroyLooksOfCharacters, removeLooksFromScene } from '../looks'
import { findRow } from '../rows'
import { refersToRow } from '../sql/references'
import { CharacterRepository } from './characterRepository'

// Whoever leaves a scene or an episode takes along what was worn and used there. All of it is read as it is now: lists on
// the screen may be older than the last sync.

interface Departure {
  manager: EntityManager
  userId: number
  episodicId: number | null
}

/** The character's row goes by either of its ids, as the lists of scenes have it. */
export const removeCharFromScene = (
  userId: number,
  scene: { api_id: number | null; char_id: string | number | null },
  epChar: Pick<EpisodicCharacter, 'episodic_id'>,
): Promise<void> => deleteCharacterfromScene({ api_id: scene.char_id }, scene.api_id!, userId, epChar.episodic_id)

export const deleteCharacterfromScene = (
  entry: { api_id: string | number | null },
  sceneId: number,
  userId: number,
  episodicId: number | null,
): Promise<void> =>
  startTransaction(async (manager) => {
    const character = await findRow(manager, Character, entry.api_id)
    if (character) await leaveScenes({ manager, userId, episodicId }, character, sceneId)
  })

/** Takes a character out of all productions that it is in but doesn't keep. */
export const removeCharsFromProds = (
  epChar: Pick<EpisodicCharacter, 'api_id' | 'episodic_id'>,
  prodIds: readonly number[],
  userId: number,
  keptProdIds: readonly number[],
): Promise<void> =>
  startTransaction(async (manager) => {
    const left = prodIds.filter((id) => !keptProdIds.includes(id))
    const characters = await new CharacterRepository(manager).getProdIdsByEpCharIdWithCharData(epChar.api_id!, left)
    const departure = { manager, userId, episodicId: epChar.episodic_id }
    for (const character of characters) await leaveScenes(departure, character)
    const charIds = characters.flatMap(({ api_id }) => api_id ?? [])
    await destroyLooksOfCharacters(manager, charIds, userId)
    await new DeletedRepository(manager).destroyAll(Character, characters, userId, epChar.episodic_id)
  })

/** One scene, or all. */
async function leaveScenes({ manager, userId, episodicId }: Departure, character: Character, sceneId?: number) {
  const deletions = new DeletedRepository(manager)
  const links = await manager.db
    .selectFrom(CharScene.table)
    .selectAll()
    .where(refersToRow('char_id', character))
    .$if(sceneId !== undefined, (query) => query.where('scene_id', '=', sceneId!))
    .execute()
  await deletions.destroyReferring(PropSceneCharScene, 'char_scene_id', links, userId)
  for (const scene of new Set(links.map(({ scene_id }) => scene_id!))) {
    await removeLooksFromScene(manager, scene, character.api_id, userId)
  }
  await deletions.destroyAll(CharScene, links, userId, episodicId)
}
