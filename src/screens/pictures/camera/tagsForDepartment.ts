import type { DepartmentAbbrev } from '../../../entities/departments/departmentList'
import type { CameraParams } from '../../../kit/routes'
import { changeService } from '../../../repositories/looks'
import type { PictureTag } from '../../../repositories/pictures'
import { getChangeTag, getLookTag } from '../../../text/labels'

const wornTags = {
  CM: { type: 'change', titleOf: getChangeTag },
  HA: { type: 'hair', titleOf: getLookTag },
  MU: { type: 'makeup', titleOf: getLookTag },
} as const

type WearingDepartment = keyof typeof wornTags

const isWearing = (department: DepartmentAbbrev): department is WearingDepartment => department in wornTags

/** Tags that say what is in the photo. The others say where and who. */
const THINGS = ['set', 'hair', 'makeup', 'change', 'set_piece', 'episodic_prop', 'episodic_item']

/** With what the character wears in the scene, when the photos are to be tagged with it. */
export async function tagsForDepartment(params: CameraParams, department: DepartmentAbbrev): Promise<PictureTag[]> {
  const { tags, autoTagChangeLook } = params
  if (!autoTagChangeLook || !isWearing(department)) return tags
  const worn = await findWorn(params, department)
  if (!worn) return tags
  const { type, titleOf } = wornTags[department]
  const { id, api_id } = worn
  return [...tags.filter((tag) => !THINGS.includes(tag.type)), { id, api_id, type, title: titleOf(worn) }]
}

async function findWorn({ sceneId, charId, epCharId }: CameraParams, department: WearingDepartment) {
  if (!sceneId) return null
  if (charId) return changeService.getChangeLookBySceneIdCharId(sceneId, charId, department)
  return epCharId ? changeService.getChangeLookBySceneIdEpCharId(sceneId, epCharId, department) : null
}
