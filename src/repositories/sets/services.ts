import { read } from '../rows'
import { SetRepository } from './setRepository'

export const getSetById = read(SetRepository, 'getSetById')
export const getSetIdsByProdIds = read(SetRepository, 'getSetIdsByProdIds')
export const getSetsByEpisodicId = read(SetRepository, 'getSetsByEpisodicId')
export const getSetsForScene = read(SetRepository, 'getSetsBySceneId')
