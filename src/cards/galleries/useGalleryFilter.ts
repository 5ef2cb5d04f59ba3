import { createContext, type Dispatch, useContext, useState } from 'react'
import type { DepartmentAbbrev } from '../../entities/departments/departmentList'
import type { PictureFilter } from '../../repositories/pictures'
import {
  useHasAnyFittingResearchPerms,
  useSelectedDepartmentsWithResearchPermsUnSync as useDepartmentsWithResearchPerms,
} from '../../store/accessors'
import type { GalleryPhoto } from './useSelectedPictures'

export type GalleryFilter = ReturnType<typeof useGalleryFilter>

/** The choice of a view, for all records through which it steps. */
export const ViewFilter = createContext<[PictureFilter, Dispatch<PictureFilter>] | null>(null)

/**
 * Which photos a gallery shows: those of one department, or of all that are selected. Research photos are there for those
 * who may see them. The photos that the user has selected are kept here, since another order draws the gallery anew.
 */
export function useGalleryFilter(department?: DepartmentAbbrev) {
  const own = useState<PictureFilter>('continuity')
  const [chosen, choose] = useContext(ViewFilter) ?? own
  const [selected, select] = useState<readonly GalleryPhoto[]>([])
  const hasAny = useHasAnyFittingResearchPerms()
  const permitted = useDepartmentsWithResearchPerms()
  const hasResearchPerms = department ? permitted.includes(department) : hasAny
  const filterBy = hasResearchPerms ? chosen : 'continuity'
  const onChangeFilterBy = (filter: PictureFilter) => {
    choose(filter)
    if (filter !== filterBy) select([])
  }
  return { department, filterBy, onChangeFilterBy, hasResearchPerms, selected, select } as const
}
