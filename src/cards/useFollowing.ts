import { useRef } from 'react'
import type { ScrollingList } from '../kit'
import type { SearchResult } from '../repositories/search'
import { recordIds, type ViewRoutes } from '../routes'
import { useReturn } from '../routes/useReturn'
import { kindOfView } from './useOpenRecord'

/**
 * Returns the `ref` for a `LongList` of records. When the user opens a record there, turns to others in its view and comes
 * back, the list scrolls to the last one. `keyOf` gets that record, and the parameters of its view. It returns the key of the
 * row, or undefined if the list has no such records.
 */
export function useFollowing(keyOf: (record: SearchResult, params: object) => string | undefined) {
  const list = useRef<ScrollingList>(null)
  useReturn((name, params) => {
    if (!(name in recordIds)) return
    const view = name as keyof ViewRoutes
    const id = params[recordIds[view]] as string | number
    const key = keyOf({ type: kindOfView(view), id }, params)
    if (key !== undefined) list.current?.reach([key])
  })
  return list
}

/** The `keyOf` of a list that shows only records of one type, and uses their ids as keys. */
export const idsOf =
  (type: SearchResult['type']) =>
  (record: SearchResult): string | undefined =>
    record.type === type ? String(record.id) : undefined
