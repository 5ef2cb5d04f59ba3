import { useIsFocused } from '@react-navigation/native'
import { useEffect } from 'react'
import { addRecentEntityResult, getSearchResultById, type SearchCategory } from '../repositories/search'
import { useAppDispatch } from '../store/accessors'
import { useReading } from '../store/useReading'

/** Lists the shown record under "Recently viewed". Each look at it counts, also that after a return to its screen. */
export function useRecentEntry(type: SearchCategory, id: string | number | undefined) {
  const dispatch = useAppDispatch()
  const isFocused = useIsFocused()
  const { answer: entry } = useReading(async () => (id ? getSearchResultById({ type, id }) : null), [type, id])
  useEffect(() => {
    if (isFocused && entry) dispatch(addRecentEntityResult(entry))
  }, [isFocused, entry, dispatch])
}
