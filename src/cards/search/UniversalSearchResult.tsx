import type { SearchResult } from '../../repositories/search'
import { useOpenRecord } from '../useOpenRecord'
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
  const open = useOpenRecord()
  const openItem = () => {
    open(item)
    addToRecentSearchResults?.(item)
  }
  return <FoundRow record={item} query={query} hideDepartment={hideDepartment} onPress={openItem} />
}
