import { useRef } from 'react'
import type { ScrollingList } from '../kit'
import type { SearchResult } from '../repositories/search'
import { recordIds, type ViewRoutes } from '../routes'
import { useReturn } from '../routes/useReturn'
import { kindOfView } from './useOpenRecord'

/**
 * Returns the `ref` for a `LongList` of records. The list scrolls to the record that the user has reached on the screen above:
 * the last one to which the user has turned in a view, or one that was added in a form. `keyOf` gets that record, and the
 * parameters of the screen. It returns the key of the row, or undefined if the list has no such records.
 */
export function useFollowing(keyOf: (record: SearchResult, params: object) => string | undefined) {
  const list = useRef<ScrollingList>(null)
  useReturn((name, params) => {
    const view = name as keyof ViewRoutes
    const turnedTo =
      name in recordIds ? [{ type: kindOfView(view), id: params[recordIds[view]] as string | number }] : []
    const keys = (params.added ?? turnedTo).flatMap((record) => keyOf(record, params) ?? [])
    if (keys.length > 0) list.current?.reach(keys)
  })
  return list
}

/** The `keyOf` of a list that shows only records of one type, and uses their ids as keys. */
export const idsOf =
  (type: SearchResult['type']) =>
  (record: SearchResult): string | undefined =>
    record.type === type ? String(record.id) : undefined
