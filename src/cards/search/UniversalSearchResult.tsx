import type { RowAction } from '../../kit'
import type { SearchResult } from '../../repositories/search'
import { useOpenRecord } from '../useOpenRecord'
import { FoundRow } from './FoundRow'

interface UniversalSearchResultProps {
  item: SearchResult
  query?: string
  addToRecentSearchResults?: (item: SearchResult) => void
  hideDepartment?: boolean
  /** Of a button behind the row. */
  action?: RowAction
}

/** A found record that opens when it is pressed. */
export function UniversalSearchResult(props: UniversalSearchResultProps) {
  const { item, addToRecentSearchResults, ...row } = props
  const open = useOpenRecord()
  const openItem = () => {
    open(item)
    addToRecentSearchResults?.(item)
  }
  return <FoundRow {...row} record={item} onPress={openItem} />
}
