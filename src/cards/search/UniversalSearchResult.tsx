import { recordIds } from '../../kit/routes'
import { useNavigate } from '../../kit/useNavigate'
import type { SearchResult } from '../../repositories/search'
import { VIEWS } from '../RecentChip'
import { FoundRow } from './FoundRow'

interface UniversalSearchResultProps {
  item: SearchResult
  query?: string
  addToRecentSearchResults?: (item: SearchResult) => void
  hideDepartment?: boolean
}

/** A found record that opens when it is pressed. */
export function UniversalSearchResult(props: UniversalSearchResultProps) {
  const { item, query, addToRecentSearchResults, hideDepartment } = props
  const navigate = useNavigate()

  function open() {
    const { type, id, department } = item
    if (type === 'inventory') navigate('InventoryForm', { inventoryId: String(id), department: Number(department) })
    else navigate(VIEWS[type], { [recordIds[VIEWS[type]]]: id } as never)
    addToRecentSearchResults?.(item)
  }

  return <FoundRow record={item} query={query} hideDepartment={hideDepartment} onPress={open} />
}
