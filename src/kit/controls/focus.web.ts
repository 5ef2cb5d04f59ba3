import type { PressableProps, View, ViewStyle } from 'react-native'
import { BLUE } from '../../text/colours'

// `outlineStyle` is missing on purpose: the browser sets it, but only for a control that was reached with the keyboard.
export const focusRing: ViewStyle = { outlineColor: BLUE, outlineWidth: 3, outlineOffset: 2 }

export const noFocusRing = { outlineStyle: 'none' } as unknown as ViewStyle

export const belowFocusRing: ViewStyle = { zIndex: -1 }

export const keepFocus = { onMouseDown: (event: MouseEvent) => event.preventDefault() } as PressableProps

export const skippedByTab: PressableProps = { tabIndex: -1 }

export const hiddenPage = { visibility: 'hidden' } as ViewStyle

/** The controls that get the focus back when the open dialogs and sheets close. */
const waiting = new Set<Element>()

/**
 * Takes the focus from the control that has it. The returned function gives it back, unless `loseFocus` was called for that
 * control meanwhile.
 */
export function borrowFocus() {
  const control = document.activeElement as HTMLElement
  control.blur()
  waiting.add(control)
  return () => {
    // The control may be out of sight by now. Without `preventScroll`, the page would jump to it.
    if (waiting.delete(control)) control.focus({ preventScroll: true })
  }
}

/** Takes the focus from a control. If a dialog is open, it won't give the focus back to this control. */
export function loseFocus(control: HTMLElement) {
  control.blur()
  waiting.delete(control)
}

export function setOutOfReach(page: View | null, isOut: boolean) {
  if (page) (page as unknown as HTMLElement).inert = isOut
}
