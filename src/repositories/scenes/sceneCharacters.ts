import { getManager } from '../../database'
import { CastRepository, type PropInScene, type WornInScene } from './castRepository'

/** What a character wears and uses in a scene. */
export interface SceneLinks {
  changeScene?: WornInScene<'CM'>
  haChangeScene?: WornInScene<'HA'>
  muChangeScene?: WornInScene<'MU'>
  propScenes?: PropInScene[]
}

type Cast = Awaited<ReturnType<CastRepository['getSceneViewPrincipalsData']>>

/** A character of a scene. Its server id, `api_id`, is that of its row in the scene's production. */
export type CharacterSceneLinks = Cast['characters'][number] & SceneLinks

/**
 * Everybody in a scene, in the order of lists. Nothing can be linked to characters whom the server doesn't know yet. With
 * the flag, which `isSingleTraditionalEpisodic` gives, they have their numbers of this production.
 */
export async function getSceneViewCharactersTabData(
  sceneId: number,
  perProduction = false,
): Promise<CharacterSceneLinks[]> {
  const cast = await new CastRepository(await getManager()).getSceneViewPrincipalsData(sceneId, perProduction)
  return cast.characters.map((character) =>
    character.api_id === null
      ? character
      : {
          ...character,
          changeScene: cast.csByCharacter[character.char_id],
          haChangeScene: cast.haCsByCharacter[character.char_id],
          muChangeScene: cast.muCsByCharacter[character.char_id],
          propScenes: cast.psByCharacter[character.char_id],
        },
  )
}
