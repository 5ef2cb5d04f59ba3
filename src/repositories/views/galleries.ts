import { getManager, sqlBatch } from '../../database'
import { GalleryRepository, type PictureFilter, withoutDoubles } from '../pictures'
import { SceneRepository } from '../scenes'
import type { LookDepartment } from '../sql/lookTables'
import { parseShootDays } from '../sql/sceneNumbers'

/** The photos of a costume change or look, and the scenes in which it is worn. */
export async function getChangeGalleryPicturesAndScenes(
  changeId: string,
  filter: PictureFilter,
  department: LookDepartment,
) {
  const manager = await getManager()
  const [pictures, scenes] = await sqlBatch(manager, [
    new GalleryRepository(manager).changeGallery(changeId, filter, department),
    new SceneRepository(manager).ofChange(changeId, department),
  ])
  return [withoutDoubles(pictures), parseShootDays(scenes)] as const
}

/** The photos of a set, and the scenes that play on it. */
export async function getSetGalleryPicturesAndScenes(setId: number, filter: PictureFilter) {
  const manager = await getManager()
  const [pictures, scenes] = await sqlBatch(manager, [
    new GalleryRepository(manager).setGallery(setId, filter),
    new SceneRepository(manager).ofSet(setId),
  ])
  return [withoutDoubles(pictures), parseShootDays(scenes)] as const
}
