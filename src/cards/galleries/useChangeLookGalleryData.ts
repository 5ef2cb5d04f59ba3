import type { PictureFilter } from '../../repositories/pictures'
import type { LookDepartment } from '../../repositories/sql/lookTables'
import { getChangeGalleryPicturesAndScenes } from '../../repositories/views/galleries'
import { useSelectedEpisodic } from '../../store/accessors'
import { useReading } from '../../store/useReading'
import { groupByScene } from './picturesByScene'

/** The photos of a costume change or look by scene. */
export function useChangeLookGalleryData(department: LookDepartment, filterBy: PictureFilter, changeId: string) {
  const episodic = useSelectedEpisodic()
  const read = () => getChangeGalleryPicturesAndScenes(changeId, filterBy, department)
  const { answer, hasFailed } = useReading(read, [department, filterBy, changeId])
  const [photos, scenes] = answer ?? [[], []]
  return { ...groupByScene(photos, scenes, episodic), isLoading: !answer && !hasFailed }
}
