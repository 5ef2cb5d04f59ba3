import type { ReactNode, RefObject } from 'react'
import type { View } from 'react-native'

interface WhileShownProps {
  /** Around it. */
  frame?: RefObject<View | null>
  children: ReactNode
}

/** A screen that another one covers keeps its size on phones. */
export const WhileShown = ({ children }: WhileShownProps) => children
