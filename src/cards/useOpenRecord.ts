import { recordIds, type ViewRoutes } from '../routes'
import { useNavigate } from '../routes/useNavigate'
import type { SearchResult } from '../repositories/search'

const VIEWS = {
  scene: 'SceneView',
  actor: 'ActorView',
  change: 'ChangeView',
  character: 'CharacterView',
  hair: 'HaChangeView',
  makeup: 'MuChangeView',
  set: 'SetView',
} as const

export const kindOfView = (view: keyof ViewRoutes) =>
  (Object.keys(VIEWS) as (keyof typeof VIEWS)[]).find((kind) => VIEWS[kind] === view)!

/** Returns a function that opens a record: inventory in its form, others in a view in the given or the current `tab`. */
export function useOpenRecord() {
  const navigate = useNavigate()
  return ({ type, id, department }: SearchResult, tab?: 'Scenes' | 'Search') => {
    if (type === 'inventory') {
      return navigate('InventoryForm', { inventoryId: String(id), department: Number(department) })
    }
    const screen = VIEWS[type]
    const params = { [recordIds[screen]]: id } as never
    if (tab) navigate(tab, { screen, params })
    else navigate(screen, params)
  }
}
