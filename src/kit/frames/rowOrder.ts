import type { RefObject } from 'react'
import type { View } from 'react-native'

interface RowOrder {
  frame?: RefObject<View | null>
  onFocus?: () => void
  /** Called whenever the list has drawn rows. */
  onCommit?: () => void
}

/** Phones find the order by themselves. */
export const useRowOrder = (_keyAt: (index: number) => string): RowOrder => ({})
