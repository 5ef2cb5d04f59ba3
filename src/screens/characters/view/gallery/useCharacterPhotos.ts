import { getPicturesForEpChar, type PictureFilter } from '../../../../repositories/pictures'
import { getScenesForEpCharAndSelectedProds, getScenesRelatedToEpChar } from '../../../../repositories/scenes'
import {
  useSelectedDepartmentsWithResearchPerms,
  useSelectedEpisodic,
  useSelectedProductionIds,
} from '../../../../store/accessors'
import { useReading } from '../../../../store/useReading'
import type { ScriptDay } from '../../../../text/sceneTexts'

/** A day is also that of a scene which the character isn't in, but is photographed in. */
const READ_SCENES = { scene: getScenesForEpCharAndSelectedProds, script_date: getScenesRelatedToEpChar }

/** The photos of a character in the selected episodes, and the scenes by which they are shown. */
export function useCharacterPhotos(epCharId: number, filter: PictureFilter, sortBy: keyof typeof READ_SCENES) {
  const episodic = useSelectedEpisodic()!
  const productionIds = useSelectedProductionIds()
  const departments = useSelectedDepartmentsWithResearchPerms(filter)
  return useReading(async () => {
    const question = [episodic.api_id, epCharId, departments, productionIds, filter, sortBy] as const
    const [photos, scenes] = await Promise.all([
      getPicturesForEpChar(...question),
      READ_SCENES[sortBy](epCharId, productionIds, episodic),
    ])
    return { photos: photos as ((typeof photos)[number] & ScriptDay)[], scenes }
  }, [epCharId, filter, sortBy, productionIds, departments])
}
