import type { DepartmentAbbrev } from '../entities/departments/departmentList'
import { ACTOR_DEPARTMENTS } from '../entities/departments/editRights'
import {
  useAppSelector,
  useSelectedDepartments,
  useSelectedDepartmentsWithEditPerms,
  useSelectedEpisodicId,
} from './accessors'
import { getCanEdit, getPermissions } from './permissions'

// Who may do what. In a show that is closed for changes nobody edits the data of a department.

export const usePermission = () => useAppSelector(getPermissions)
/** By department. */
export const useCanEdit = () => useAppSelector(getCanEdit)

/** Who may add or change something in a scene, by department, and who its own data. In an omitted one nobody does. */
export function useSceneRights({ omit }: { omit: number | null }) {
  const canEdit = useCanEdit()
  const { admin_access } = usePermission()
  const rights = { ...canEdit, admin: Boolean(admin_access) }
  if (!omit) return rights
  return Object.fromEntries(Object.keys(rights).map((right) => [right, false])) as typeof rights
}

interface Photo {
  /** One without a department shows an actor. */
  department: DepartmentAbbrev | undefined
  picture?: { episodic_id?: number | null }
}

/** Who may change a photo. One of another show can be looked at, no more: its tags would be looked for in this one. */
export function usePhotoRights({ department, picture }: Photo, isSceneOmitted = false) {
  const canEdit = useCanEdit()
  const canEditActorInfo = useCanEditActorInfo()
  const episodicId = useSelectedEpisodicId()
  const isHere = (picture?.episodic_id ?? episodicId) === episodicId
  const canDraw = isHere && (department ? canEdit[department] : canEditActorInfo)
  return {
    canDraw,
    canDelete: canDraw && !isSceneOmitted,
    /** And write what it shows. */
    canTag: canDraw && Boolean(department) && !isSceneOmitted,
    canEstablish: isHere && canEdit.SET && !isSceneOmitted,
  }
}

/** Whether the user may take photos of a department, or of any that is selected. */
export function useCanAddPhoto() {
  const canEdit = useCanEdit()
  const canTakePicture = useSelectedDepartmentsWithEditPerms().length > 0
  return (department?: DepartmentAbbrev) => canTakePicture && (!department || canEdit[department])
}

const useCanViewActorInfo = () => useSelectedDepartments().some((department) => department !== 'SET')

export function useCanEditActorInfo() {
  const canEdit = useCanEdit()
  return useCanViewActorInfo() && ACTOR_DEPARTMENTS.some((department) => canEdit[department])
}

export function useCanViewActorContact() {
  const { actor_contact } = usePermission()
  return useCanViewActorInfo() && Boolean(actor_contact)
}

/** Who may change an actor, by the card that shows it. */
export function useActorRights() {
  const { CM } = useCanEdit()
  const info = useCanEditActorInfo()
  return { fitting: CM, sizes: CM, info, contact: useCanViewActorContact() && info }
}
