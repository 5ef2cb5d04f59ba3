import { useIndexSearch } from '../../../cards/indexes'
import { setPieceService } from '../../../repositories/inventory'
import type { SearchResult } from '../../../repositories/search'
import { isSingleTraditionalEpisodic } from '../../../repositories/sql/characterNumbers'
import {
  getClosetInventory,
  getUnassignedInventory,
  type Holding,
  type InventoryIndex,
  searchInventoryIndex,
} from '../../../repositories/views/inventoryIndex'
import {
  useSelectedDepartments,
  useSelectedEpisodic,
  useSelectedEpisodicId,
  useSelectedProductionIds,
} from '../../../store/accessors'
import { useReading } from '../../../store/useReading'

/** Who and what holds things: everybody, or for a text those that were found, and those who have what was found. */
export function useInventorySearch() {
  const departments = useSelectedDepartments()
  const episodic = useSelectedEpisodic()!
  const productionIds = useSelectedProductionIds()
  const perProduction = isSingleTraditionalEpisodic(episodic, productionIds)
  const scope = { episodicId: episodic.api_id, productionIds, departments, perProduction }
  return useIndexSearch((text) => searchInventoryIndex({ text, ...scope }), [departments, productionIds])
}

/** The lists give things as they are stored, searches as results. */
const asResults = (things: readonly { id: string }[]): SearchResult[] =>
  things.map((thing) => ({ ...thing, type: 'inventory' }))

interface Opened {
  holder: SearchResult
  things: readonly SearchResult[]
}

/** A closet or set with what it holds. Until that has been read the former one stays. */
export function useOpened(holding: Holding | undefined): Opened | undefined {
  const departments = useSelectedDepartments()
  const { type, id } = holding?.holder ?? {}
  const isWhole = holding?.isFound ?? false
  const { latest } = useReading(async () => {
    if (!isWhole) return null
    const things = await (type === 'set'
      ? setPieceService.getSetPiecesBySetId(Number(id))
      : getClosetInventory(Number(id), departments))
    return { holder: holding!.holder, things: asResults(things) }
  }, [type, id, isWhole, departments])
  return isWhole ? (latest ?? undefined) : holding
}

/** What nobody has. There may be thousands of these: they are read once their section is opened. */
export function useUnassigned(found: InventoryIndex | undefined, isOpen: boolean): readonly SearchResult[] | undefined {
  const departments = useSelectedDepartments()
  const episodicId = useSelectedEpisodicId()!
  const isWanted = isOpen && !found?.unassigned
  const { answer } = useReading(
    async () => (isWanted ? asResults(await getUnassignedInventory(episodicId, departments)) : []),
    [isWanted, departments],
  )
  return found?.unassigned ?? answer
}
