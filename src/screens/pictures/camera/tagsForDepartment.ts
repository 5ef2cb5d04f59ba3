import { findWornTag } from '../../../cards/pictureTags'
import type { DepartmentAbbrev } from '../../../entities/departments/departmentList'
import type { CameraParams } from '../../../routes/pictures'
import type { PictureTag } from '../../../repositories/pictures'

/** Tags that say what is in the photo. The others say where and who. */
const THINGS = ['set', 'hair', 'makeup', 'change', 'set_piece', 'episodic_prop', 'episodic_item']

/** With what the character wears in the scene, when the photos are to be tagged with it. */
export async function tagsForDepartment(params: CameraParams, department: DepartmentAbbrev): Promise<PictureTag[]> {
  const { tags, autoTagChangeLook } = params
  const worn = autoTagChangeLook ? await findWornTag(params, department) : null
  return worn ? [...tags.filter((tag) => !THINGS.includes(tag.type)), worn] : tags
}
