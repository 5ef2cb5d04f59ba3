import type { ReactNode, RefObject } from 'react'
import type { View } from 'react-native'

export interface SheetProps {
  isOpen: boolean
  /** By a press beside it, the back key or Escape. */
  onClose: () => void
  /** What a screen reader calls it. */
  label?: string
  /** Takes 85 % of the screen's height, else as much as its content needs. */
  tall?: boolean
  /** Takes the whole screen. */
  full?: boolean
  /** Exists only while the sheet is open. */
  children: ReactNode
}

export interface DialogProps {
  /** What a screen reader calls it. */
  label?: string
  /** Has the focus at first. */
  button: RefObject<View | null>
  children: ReactNode
}
