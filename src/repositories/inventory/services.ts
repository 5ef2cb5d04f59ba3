import { read, write } from '../rows'
import { ChangeItemRepository } from './changeItemRepository'
import { EpisodicItemRepository } from './itemRepository'
import { EpisodicPropRepository } from './propRepository'
import { PropSceneFormRepository } from './propSceneFormRepository'
import { PropSceneRepository } from './propSceneRepository'
import { type PieceFields, SetPieceRepository } from './setPieceRepository'
import { SetPieceSetRepository } from './setPieceSetRepository'

export const episodicPropService = {
  createProp: write(EpisodicPropRepository, 'create'),
  createEpisodicPropWithTags: write(EpisodicPropRepository, 'createWithTags'),
  updateProp: write(EpisodicPropRepository, 'update'),
  updateAll: write(EpisodicPropRepository, 'updateAll'),
  deleteEpisodicProp: write(EpisodicPropRepository, 'destroy'),
  saveCharPropForm: write(EpisodicPropRepository, 'saveCharPropForm'),
  getEpisodicPropById: read(EpisodicPropRepository, 'getById'),
  getEpisodicPropsByEpisodicId: read(EpisodicPropRepository, 'getByEpisodicId'),
  getEpisodicPropsByIdsWithDisplayData: read(EpisodicPropRepository, 'getByIdsWithDisplayData'),
  getNotInCharClosetForEpCharId: read(EpisodicPropRepository, 'getNotInCharClosetForEpCharId'),
  getPropsByEpCharId: read(EpisodicPropRepository, 'getByEpCharId'),
  getPropsForScene: read(EpisodicPropRepository, 'getForSceneView'),
  getScenesForProps: read(EpisodicPropRepository, 'getScenes'),
  getUnassignedProps: read(EpisodicPropRepository, 'getUnassigned'),
  getUnusedEpPropsByScene: read(EpisodicPropRepository, 'getUnusedByScene'),
  getUnusedEpPropsByCharAndScene: read(EpisodicPropRepository, 'getUnusedByCharAndScene'),
}

export const propSceneService = {
  createAll: write(PropSceneRepository, 'createAll'),
  readPropSceneForm: read(PropSceneFormRepository, 'read'),
  savePropSceneForm: write(PropSceneFormRepository, 'save'),
  destroyPropScene: write(PropSceneRepository, 'destroy'),
  getPropSceneForSceneAndEpPropId: read(PropSceneRepository, 'getBySceneAndEpPropId'),
}

export const propSceneCharSceneService = {
  createPropSceneCharScenes: write(PropSceneRepository, 'createPropSceneCharScenes'),
  insertPropSceneCharScenesForCloneScene: write(PropSceneRepository, 'insertForCloneScene'),
}

export const episodicItemService = {
  createEpisodicItem: write(EpisodicItemRepository, 'create'),
  createEpisodicItemWithTags: write(EpisodicItemRepository, 'createWithTags'),
  updateEpisodicItem: write(EpisodicItemRepository, 'update'),
  updateAll: write(EpisodicItemRepository, 'updateAll'),
  deleteEpisodicItem: write(EpisodicItemRepository, 'destroy'),
  saveEpisodicItemForm: write(EpisodicItemRepository, 'saveEpisodicItemForm'),
  saveChangeEpisodicItemForm: write(EpisodicItemRepository, 'saveChangeEpItemForm'),
  getEpisodicItemById: read(EpisodicItemRepository, 'getById'),
  getEpItemsByEpisodicId: read(EpisodicItemRepository, 'getByEpisodicId'),
  getEpisodicItemsByChangeId: read(EpisodicItemRepository, 'getByChangeId'),
  getEpisodicItemsByEpCharId: read(EpisodicItemRepository, 'getByEpCharId'),
  getUnassignedItems: read(EpisodicItemRepository, 'getUnassigned'),
  getUnusedEpisodicItemsByEpCharId: read(EpisodicItemRepository, 'getNotInCharClosetForEpCharId'),
  getEpItemsNotInChange: read(EpisodicItemRepository, 'getNotInChange'),
}

export const changeEpisodicItemService = {
  createAll: write(ChangeItemRepository, 'createAll'),
  destroyChangeEpisodicItem: write(ChangeItemRepository, 'destroy'),
  getChangeEpisodicItemByChangeIdEpItemId: read(ChangeItemRepository, 'getByChangeIdEpItemId'),
  getChangeEpisodicItemByEpItemId: read(ChangeItemRepository, 'getChanges'),
}

const updatePiece = write(SetPieceRepository, 'update')

export const setPieceService = {
  createSetPiece: write(SetPieceRepository, 'create'),
  updateSetPiece: (userId: number, id: string, piece: PieceFields) => updatePiece(userId, { ...piece, id }),
  createOrUpdateSetPiece: write(SetPieceRepository, 'createOrUpdate'),
  deleteSetPiece: write(SetPieceRepository, 'destroyPlaced'),
  removeSetPieceFromSet: write(SetPieceSetRepository, 'destroyBySetPieceIdAndSetId'),
  getSetPieceById: read(SetPieceRepository, 'getById'),
  getSetPieceWithSets: read(SetPieceRepository, 'getWithSets'),
  getSetPieceSetsBySetPieceId: read(SetPieceSetRepository, 'findBySetPieceId'),
  getSetPiecesByEpisodicId: read(SetPieceRepository, 'getByEpisodicId'),
  getSetPiecesByEpisodicIdWithDisplayData: read(SetPieceRepository, 'getByEpisodicId'),
  getSetPiecesBySetId: read(SetPieceRepository, 'getForSetId'),
  getSetPiecesNotInSet: read(SetPieceRepository, 'getNotOnSet'),
  getUnassignedSetPieces: read(SetPieceRepository, 'getUnassigned'),
  getPlaces: read(SetPieceRepository, 'getPlaces'),
  getSetsBySetPieceId: read(SetPieceRepository, 'getSets'),
}

export const setPieceSetService = { createAll: write(SetPieceSetRepository, 'createAll') }
