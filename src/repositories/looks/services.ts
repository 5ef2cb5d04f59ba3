import { type EntityManager, getManager } from '../../database'
import { read, type RowId, write } from '../rows'
import type { LookDepartment } from '../sql/lookTables'
import { LookRepository } from './lookRepository'
import { LookSceneRepository } from './lookSceneRepository'

const looksOf = <D extends LookDepartment>(department: D) =>
  class extends LookRepository<D> {
    constructor(manager: EntityManager) {
      super(manager, department)
    }
  }

const scenesOf = <D extends LookDepartment>(department: D) =>
  class extends LookSceneRepository<D> {
    constructor(manager: EntityManager) {
      super(manager, department)
    }
  }

const LOOKS = { CM: looksOf('CM'), HA: looksOf('HA'), MU: looksOf('MU') }
const SCENES = { CM: scenesOf('CM'), HA: scenesOf('HA'), MU: scenesOf('MU') }

type Description<Id extends string> = Record<Id, RowId> & { description: string; userId: number }

const describeChange = write(LOOKS.CM, 'saveDescription')
const describeHaChange = write(LOOKS.HA, 'saveDescription')
const describeMuChange = write(LOOKS.MU, 'saveDescription')

export const getChangeLookBySceneIdCharId = async (sceneId: number, charId: number, department: LookDepartment) =>
  new LookRepository(await getManager(), department).getInScene(sceneId, 'c.api_id', charId)
export const getChangeLookBySceneIdEpCharId = async (sceneId: number, epCharId: number, department: LookDepartment) =>
  new LookRepository(await getManager(), department).getInScene(sceneId, 'ec.api_id', epCharId)

// Costume changes

export const createChangeWithoutScene = write(LOOKS.CM, 'createWithoutScene')
export const destroyChange = write(LOOKS.CM, 'destroy')
export const getChangeForViewScreen = read(LOOKS.CM, 'getForView')
export const getChangeIdsBySelectedProductions = read(LOOKS.CM, 'getInOrder')
export const getChangesByCharIdAndProdId = (charId: number, prodId: number) =>
  getChangesByCharIdAndProdIds(charId, [prodId])
export const getChangesByCharIdAndProdIds = read(LOOKS.CM, 'getByCharacter')
export const getChangesByEpCharIdAndProdIds = read(LOOKS.CM, 'getByEpCharacter')
export const saveChangeDescription = ({ changeId, description, userId }: Description<'changeId'>) =>
  describeChange(changeId, description, userId)
export const updateChangeNum = write(LOOKS.CM, 'rename')

export const insertChangeSceneForCloneScene = write(SCENES.CM, 'copyToScene')
export const saveChangeSceneForm = write(SCENES.CM, 'save')
export const updateDescription = write(SCENES.CM, 'updateDescription')

// Hair looks

export const createHaChangeWithoutScene = write(LOOKS.HA, 'createWithoutScene')
export const destroyHaChange = write(LOOKS.HA, 'destroy')
export const getHaChangeForViewScreen = read(LOOKS.HA, 'getForView')
export const getHaChangeIdsByProdIds = read(LOOKS.HA, 'getInOrder')
export const getHaChangesByCharIdAndProdId = (charId: number, prodId: number) =>
  getHaChangesByCharIdAndProdIds(charId, [prodId])
export const getHaChangesByCharIdAndProdIds = read(LOOKS.HA, 'getByCharacter')
export const getHaChangesForGallery = read(LOOKS.HA, 'getByEpCharacter')
export const getHairLooksByEpCharIdAndProdIds = getHaChangesForGallery
export const updateHaChange = write(LOOKS.HA, 'update')
export const saveHaChangeDescription = ({ haChangeId, description, userId }: Description<'haChangeId'>) =>
  describeHaChange(haChangeId, description, userId)
export const updateHaChangeNum = write(LOOKS.HA, 'rename')

export const insertHaChangeSceneForCloneScene = write(SCENES.HA, 'copyToScene')
export const saveHaChangeSceneForm = write(SCENES.HA, 'save')
export const updateHDescription = write(SCENES.HA, 'updateDescription')

// Makeup looks

export const createMuChangeWithoutScene = write(LOOKS.MU, 'createWithoutScene')
export const destroyMuChange = write(LOOKS.MU, 'destroy')
export const getMuChangeForViewScreen = read(LOOKS.MU, 'getForView')
export const getMuChangeIdsByProdIds = read(LOOKS.MU, 'getInOrder')
export const getMuChangesByCharIdAndProdId = (charId: number, prodId: number) =>
  getMuChangesByCharIdAndProdIds(charId, [prodId])
export const getMuChangesByCharIdAndProdIds = read(LOOKS.MU, 'getByCharacter')
export const getMuChangesForGallery = read(LOOKS.MU, 'getByEpCharacter')
export const getMakeupLooksByEpCharIdAndProdIds = getMuChangesForGallery
export const updateMuChange = write(LOOKS.MU, 'update')
export const saveMuChangeDescription = ({ muChangeId, description, userId }: Description<'muChangeId'>) =>
  describeMuChange(muChangeId, description, userId)
export const updateMuChangeNum = write(LOOKS.MU, 'rename')

export const insertMuChangeSceneForCloneScene = write(SCENES.MU, 'copyToScene')
export const saveMuChangeSceneForm = write(SCENES.MU, 'save')
export const saveMuCsDescription = write(SCENES.MU, 'updateDescription')
