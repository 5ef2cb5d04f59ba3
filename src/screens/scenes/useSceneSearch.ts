import { useState } from 'react'
import { searchSceneIds } from '../../repositories/search'
import { useAppSelector, useSelectedProductionIds, useSortScenes } from '../../store/accessors'
import { createFilterBy } from '../../store/lists/sceneIndex'
import { useReading } from '../../store/useReading'
import { useToday } from '../../store/useToday'

/** The scene list's search. What it has found, omitted scenes too, is listed in the order of the index. */
export function useSceneSearch() {
  const productionIds = useSelectedProductionIds()
  const sortScenes = useSortScenes()
  const { sortBy, sortOrder, filterBy } = useAppSelector((state) => state.sceneIndex)
  const scenesById = useAppSelector((state) => state.scenesById)
  const today = useToday()
  const [query, setQuery] = useState('')
  const { latest: hits } = useReading(
    async () => (query ? searchSceneIds(query, productionIds) : null),
    [query, productionIds],
  )
  const isSearching = query !== ''
  // A hit may have come with a sync since the list was read.
  const found = isSearching ? hits?.flatMap((id) => scenesById[id] ?? []) : undefined
  // Made below the hooks: the compiler then remembers what follows, and each letter alone sorts nothing anew.
  const isOnDay = createFilterBy(filterBy, today)
  const scenes = found && sortScenes(found, sortBy, sortOrder)
  return {
    search: setQuery,
    /** Until the first answer there is none. */
    found: scenes && { ids: scenes.map(idOf), filteredIds: scenes.filter(isOnDay).map(idOf) },
  }
}

const idOf = ({ api_id }: { api_id: number | null }) => api_id!
