import { DEPARTMENTS_BY_ID, type DepartmentAbbrev } from '../entities/departments/departmentList'
import { getSearchResultById, type SearchResult } from '../repositories/search'
import { useSelectedDepartments } from '../store/accessors'
import { useReading } from '../store/useReading'
import { type ChipRecord, EntityChip } from './chips'
import { recordIds } from '../kit/routes'
import { useNavigate } from '../kit/useNavigate'

interface RecentChipProps {
  result: SearchResult
  /** In the colours of its kind, else white. */
  tinted?: boolean
}

/**
 * Leads to a record that was found or viewed before. It shows the record as it was then until the database has told how it
 * is now, and nothing for one that is gone or whose department isn't selected.
 */
export function RecentChip({ result, tinted }: RecentChipProps) {
  const open = useOpenRecord()
  const departments = useSelectedDepartments()
  const { answer: record = result } = useReading(() => getSearchResultById(result), [result.type, result.id])
  if (!record) return null
  const department = departmentOf(record)
  if (department && !departments.includes(department)) return null
  return (
    <EntityChip record={record as ChipRecord} tinted={tinted} onPress={record.id ? () => open(record) : undefined} />
  )
}

/** Scenes, characters and actors belong to all. */
function departmentOf({ type, department }: SearchResult): DepartmentAbbrev | undefined {
  if (type === 'inventory') return DEPARTMENTS_BY_ID.get(Number(department))?.abbrev
  return ({ change: 'CM', hair: 'HA', makeup: 'MU', set: 'SET' } as const)[type as string]
}

/** Where each kind of record opens. Inventory has a form. */
export const VIEWS = {
  scene: 'SceneView',
  actor: 'ActorView',
  change: 'ChangeView',
  character: 'CharacterView',
  hair: 'HaChangeView',
  makeup: 'MuChangeView',
  set: 'SetView',
} as const

function useOpenRecord() {
  const navigate = useNavigate()
  return ({ type, id, department }: SearchResult) => {
    if (type === 'inventory')
      return navigate('InventoryForm', { inventoryId: String(id), department: Number(department) })
    if (type === 'scene') return navigate('Scenes', { screen: 'SceneView', params: { sceneId: Number(id) } })
    const screen = VIEWS[type]
    navigate('Search', { screen, params: { [recordIds[screen]]: id } as never })
  }
}
