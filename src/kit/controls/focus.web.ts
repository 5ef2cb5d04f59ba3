import type { PressableProps, View, ViewStyle } from 'react-native'
import { BLUE } from '../../text/colours'

// `outlineStyle` is missing on purpose: the browser sets it, but only for a control that was reached with the keyboard.
export const focusRing: ViewStyle = { outlineColor: BLUE, outlineWidth: 3, outlineOffset: 2 }

export const noFocusRing = { outlineStyle: 'none' } as unknown as ViewStyle

export const belowFocusRing: ViewStyle = { zIndex: -1 }

export const keepFocus = { onMouseDown: (event: MouseEvent) => event.preventDefault() } as PressableProps

export const skippedByTab: PressableProps = { tabIndex: -1 }

export const hiddenPage = { visibility: 'hidden' } as ViewStyle

export function setOutOfReach(page: View | null, isOut: boolean) {
  if (page) (page as unknown as HTMLElement).inert = isOut
}
