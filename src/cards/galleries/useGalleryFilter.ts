import { useState } from 'react'
import type { DepartmentAbbrev } from '../../entities/departments/departmentList'
import type { PictureFilter } from '../../repositories/pictures'
import {
  useHasAnyFittingResearchPerms,
  useSelectedDepartmentsWithResearchPermsUnSync as useDepartmentsWithResearchPerms,
} from '../../store/accessors'

export type GalleryFilter = ReturnType<typeof useGalleryFilter>

/**
 * Which photos a gallery shows: those of one department, or of all that are selected. Research photos are there for those
 * who may see them.
 */
export function useGalleryFilter(department?: DepartmentAbbrev) {
  const [chosen, onChangeFilterBy] = useState<PictureFilter>('continuity')
  const hasAny = useHasAnyFittingResearchPerms()
  const permitted = useDepartmentsWithResearchPerms()
  const hasResearchPerms = department ? permitted.includes(department) : hasAny
  return { department, filterBy: hasResearchPerms ? chosen : 'continuity', onChangeFilterBy, hasResearchPerms } as const
}
