import { useDispatch, useSelector } from 'react-redux'
import type { DepartmentAbbrev } from '../entities/departments/departmentList'
import type { FieldCode } from '../entities/departments/inventoryFields'
import * as episodics from './lists/episodics'
import { getSelectedVibilityFieldsState, isFieldShown } from './choices/fieldVisibility'
import * as permissions from './permissions'
import { getSortScenes } from './lists/sceneIndex'
import type { AppDispatch, RootState } from './types'
import { createSetTabAction, type ViewTabs } from './choices/viewChoices'

// How screens read the store: each accessor draws its screen again when its value changes.

export const useAppDispatch = useDispatch.withTypes<AppDispatch>()
export const useAppSelector = useSelector.withTypes<RootState>()

export const useUser = () => useAppSelector((state) => state.user)
export const useUserId = () => useAppSelector((state) => state.user.id)
export const useUserPinVerified = () => useAppSelector((state) => state.user.pinVerified)
export const useUserSelectedEnvironment = () => useAppSelector((state) => state.user.envSelected)
export const useDateFormat = () => useAppSelector((state) => state.settings.dateFormat)

export const useLoadingEpisodic = () => useAppSelector(episodics.getLoadingEpisodic)
export const useSelectedEpisodic = () => useAppSelector(episodics.getSelectedEpisodic)
export const useSelectedEpisodicId = () => useAppSelector(episodics.getSelectedEpisodicId)
export const useProductions = () => useAppSelector(episodics.getProductions)
export const useSelectedProductionIds = () => useAppSelector(episodics.getSelectedProductionIds)
export const useSelectedProductions = () => useAppSelector(episodics.getSelectedProductions)
export const useSortedProductionsForSelectedEpisodic = () =>
  useAppSelector(episodics.getSortedProductionsForSelectedEpisodic)
export const useSortScenes = () => useAppSelector(getSortScenes)

export const useIsWatermarkingEnabled = () => useAppSelector(permissions.getIsWatermarkingEnabled)
export const useSelectedDepartments = () => useAppSelector(permissions.getSelectedDepartments)
export const useAllDepartments = () => useAppSelector(permissions.getAllDepartments)
export const useSelectedDepartmentsWithEditPerms = () => useAppSelector(permissions.getSelectedDepartmentsWithEditPerms)
export const useSelectedDepartmentsWithEditAndResearchPerms = () =>
  useAppSelector(permissions.getSelectedDepartmentsWithEditAndResearchPerms)
export const useInventoryDepartmentsWithEditPerms = () =>
  useAppSelector(permissions.getInventoryDepartmentsWithEditPerms)
export const useSelectedInventoryDepartmentsWithEditPerms = () =>
  useAppSelector(permissions.getSelectedInventoryDepartmentsWithEditPerms)
export const useSelectedVisibiltyFields = () => useAppSelector(getSelectedVibilityFieldsState)

/** Gives a function that tells by its code whether the forms of a department's inventory show a field. */
export function useFieldVisibility(departmentId: number | null | undefined) {
  const choices = useSelectedVisibiltyFields()
  const episodicId = useSelectedEpisodicId()
  return (field: FieldCode) => isFieldShown(choices, field, departmentId, episodicId)
}

/** The same for one field. */
export const useVisibilityFields = (field: FieldCode, departmentId: number) => useFieldVisibility(departmentId)(field)

export const useHasAnyFittingResearchPerms = () => useAppSelector(permissions.getHasAnyFittingResearchPerms)

type PhotoKind = 'continuity' | 'fitting_research'

/** Research photos need a right of their own. */
export function useSelectedDepartmentsWithResearchPerms(kind: PhotoKind = 'fitting_research'): DepartmentAbbrev[] {
  return useAppSelector(
    kind === 'continuity' ? permissions.getSelectedDepartments : permissions.getSelectedDepartmentsWithResearchPerms,
  )
}

/** Selected or not. */
export function useSelectedDepartmentsWithResearchPermsUnSync(kind: PhotoKind = 'fitting_research') {
  return useAppSelector(
    kind === 'continuity' ? permissions.getAllDepartments : permissions.getSelectedDepartmentsWithResearchPermsUnSync,
  )
}

/** The place of the tab that was opened last in this kind of view, and a function that opens another one. */
export function useSelectedTabIndex(tabs: readonly { key: string }[], screen: keyof ViewTabs) {
  const dispatch = useAppDispatch()
  const selected = useAppSelector((state) => state.viewTabs[screen])
  const index = tabs.findIndex((tab) => tab.key === String(selected))
  const selectTab = (position: number) => dispatch(createSetTabAction(screen, Number(tabs[position]!.key)))
  return [Math.max(index, 0), selectTab] as const
}
