import { useIndexSearch } from '../../../cards/indexes'
import { setPieceService } from '../../../repositories/inventory'
import { getAllCharactersForProductions, getAllSetsForEpisodic, type SearchResult } from '../../../repositories/search'
import { isSingleTraditionalEpisodic } from '../../../repositories/sql/characterNumbers'
import {
  getClosetInventory,
  getUnassignedInventory,
  searchInventoryIndex,
} from '../../../repositories/views/inventoryIndex'
import {
  useSelectedDepartments,
  useSelectedEpisodic,
  useSelectedEpisodicId,
  useSelectedProductionIds,
} from '../../../store/accessors'
import { useReading } from '../../../store/useReading'

/** A character or a set. */
export interface Holder {
  key: string
  record: SearchResult
  /** What was found of its things. Without it, all of them are wanted. */
  found?: SearchResult[]
}

type Found = Awaited<ReturnType<ReturnType<typeof useFind>>>

const holderOf = (record: SearchResult, found?: SearchResult[]): Holder => ({
  key: `${record.type} ${record.id}`,
  record,
  found,
})

/** The lists give things as they are stored, searches as results. */
const asResults = (things: readonly { id: string }[]): SearchResult[] =>
  things.map((thing) => ({ ...thing, type: 'inventory' }))

/** Who and what holds things: everybody, or for a text those that were found, and those who have what was found. */
function useFind() {
  const departments = useSelectedDepartments()
  const episodic = useSelectedEpisodic()!
  const productionIds = useSelectedProductionIds()
  const perProduction = isSingleTraditionalEpisodic(episodic, productionIds)
  const episodicId = episodic.api_id
  return async (query: string) => {
    if (query) {
      const question = { text: query, episodicId, productionIds, departments, perProduction }
      const { unassigned, closets, sets } = await searchInventoryIndex(question)
      const holdersOf = (holders: typeof closets | typeof sets) =>
        holders.map(({ holder, things, isFound }) => holderOf(holder, isFound ? undefined : things))
      return { query, unassigned, closets: holdersOf(closets), sets: holdersOf(sets) }
    }
    const hasClosets = departments.includes('CM') || departments.includes('PR')
    const [characters, sets] = await Promise.all([
      hasClosets ? getAllCharactersForProductions(productionIds, perProduction) : [],
      departments.includes('SET') ? getAllSetsForEpisodic(episodicId) : [],
    ])
    return {
      query,
      unassigned: undefined,
      closets: characters.map((character) => holderOf(character)),
      sets: sets.map((set) => holderOf(set)),
    }
  }
}

export function useInventorySearch() {
  const departments = useSelectedDepartments()
  const productionIds = useSelectedProductionIds()
  return useIndexSearch<Found>(useFind(), [departments, productionIds])
}

/** What the open closet or set holds. */
export function useThingsOf(holder: Holder | undefined): SearchResult[] | undefined {
  const departments = useSelectedDepartments()
  const { answer } = useReading(async () => {
    if (!holder || holder.found) return []
    const { type, id } = holder.record
    return asResults(
      await (type === 'set'
        ? setPieceService.getSetPiecesBySetId(Number(id))
        : getClosetInventory(Number(id), departments)),
    )
  }, [holder?.key, Boolean(holder?.found), departments])
  return holder?.found ?? answer
}

/** What nobody has. There may be thousands of these: they are read once their section is opened. */
export function useUnassigned(found: Found | undefined, isOpen: boolean): SearchResult[] {
  const departments = useSelectedDepartments()
  const episodicId = useSelectedEpisodicId()!
  const isWanted = isOpen && !found?.unassigned
  const { answer } = useReading(
    async () => (isWanted ? asResults(await getUnassignedInventory(episodicId, departments)) : []),
    [isWanted, departments],
  )
  return found?.unassigned ?? answer ?? []
}
