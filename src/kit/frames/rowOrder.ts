import type { RefObject } from 'react'
import type { View } from 'react-native'

interface RowOrder {
  frame?: RefObject<View | null>
  sort?: () => void
  sortSoon?: () => void
}

/** Phones find the order by themselves. */
export const useRowOrder = (): RowOrder => ({})
