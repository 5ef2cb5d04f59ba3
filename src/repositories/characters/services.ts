import { getCustomRepository } from '../../database'
import { EpisodicCharacterRepository, type ListedCharacter } from './episodicCharacterRepository'

export async function getEpCharsForEpisodic(episodicId: number): Promise<ListedCharacter[]> {
  return (await getCustomRepository(EpisodicCharacterRepository)).getForEpisodic(episodicId)
}
