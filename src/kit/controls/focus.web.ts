import type { PressableProps, View, ViewStyle } from 'react-native'
import { BLUE } from '../../text/colours'

// `outlineStyle` is missing on purpose: the browser sets it, but only for a control that was reached with the keyboard.
export const focusRing: ViewStyle = { outlineColor: BLUE, outlineWidth: 3, outlineOffset: 2 }

export const noFocusRing = { outlineStyle: 'none' } as unknown as ViewStyle

export const belowFocusRing: ViewStyle = { zIndex: -1 }

export const keepFocus = { onMouseDown: (event: MouseEvent) => event.preventDefault() } as PressableProps

export const skippedByTab: PressableProps = { tabIndex: -1 }

export const hiddenPage = { visibility: 'hidden' } as ViewStyle

/** The controls whose focus an open dialog or sheet has taken, each with the element that gets the focus afterwards. */
const waiting = new Map<Element, HTMLElement | undefined>()

/** Takes the focus from the control that has it. The returned function gives it back, or to the element named by `passFocus`. */
export function borrowFocus() {
  const control = document.activeElement as HTMLElement
  control.blur()
  waiting.set(control, control)
  return () => {
    // The control may be out of sight by now. Without `preventScroll`, the page would jump to it.
    waiting.get(control)?.focus({ preventScroll: true })
    waiting.delete(control)
  }
}

/** Takes the focus from a control and gives it to `next`. If a dialog is open, `next` gets the focus when the dialog closes. */
export function passFocus(control: HTMLElement, next?: HTMLElement) {
  if (waiting.has(control)) return void waiting.set(control, next)
  // A control that was removed from the page has lost the focus already.
  const hadFocus = document.activeElement === (control.isConnected ? control : document.body)
  control.blur()
  if (hadFocus) next?.focus({ preventScroll: true })
}

export function setOutOfReach(page: View | null, isOut: boolean) {
  if (page) (page as unknown as HTMLElement).inert = isOut
}
