import { read, write } from '../rows'
import { CharacterRepository } from './characterRepository'
import { CharSceneRepository } from './charSceneRepository'
import { DepartureRepository } from './departureRepository'
import { EpisodicCharacterRepository } from './episodicCharacterRepository'

export const getCharDetailByEpCharId = read(CharacterRepository, 'getCharDetails')
export const getCharIdsByEpCharIdsAndProdId = read(CharacterRepository, 'getCharIdsByEpCharIdsAndProdId')
export const getCharacterNumbersForProductions = read(CharacterRepository, 'getCharacterNumbersForProductions')
export const getChardetailsByEpCharId = getCharDetailByEpCharId
export const getEpisodicCharacterFromDb = read(CharacterRepository, 'getEpisodicCharacter')
export const getEpisodicCharacterIdsForProductions = read(CharacterRepository, 'getEpisodicCharacterIdsForProductions')
export const getProdIdsByEpCharId = read(CharacterRepository, 'getProdIdsByEpCharId')
export const getProdIdsByEpCharIdWithCharData = read(CharacterRepository, 'getProdIdsByEpCharIdWithCharData')

export const getCharsInScene = read(EpisodicCharacterRepository, 'getCharsInScene')
export const getDepartmentDetailsForEpChar = read(EpisodicCharacterRepository, 'getDepartmentDetailsForEpChar')
export const getEpCharById = read(EpisodicCharacterRepository, 'getEpisodicCharacterById')
export const getEpCharsByEpActorId = read(EpisodicCharacterRepository, 'getByEpActorId')
export const getEpCharsForEpisodic = read(EpisodicCharacterRepository, 'getForEpisodic')
export const getEpCharsForSelectedEpisodic = read(EpisodicCharacterRepository, 'getEpCharsForEpisodic')
export const getEpCharsInScene = read(EpisodicCharacterRepository, 'getEpCharsInScene')
export const getPropUsedByCharacters = read(EpisodicCharacterRepository, 'getPropUsedByCharacters')
export const updateCharsInProds = write(EpisodicCharacterRepository, 'updateEpChardetails')

export const assignCharactersToScenes = write(CharSceneRepository, 'assignCharactersToScenes')
export const assignScenesToCharacters = write(CharSceneRepository, 'assignScenesToCharacters')
export const removeCharFromScene = write(DepartureRepository, 'leaveScene')
export const removeCharsFromProds = write(DepartureRepository, 'leaveProductions')
