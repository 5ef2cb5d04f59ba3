import type { PressableProps, View, ViewProps, ViewStyle } from 'react-native'
import { BLUE } from '../../text/colours'

// The browser gives the style "auto" to the outline of what the keyboard has reached, and none to the rest.
export const focusRing: ViewStyle = { outlineColor: BLUE, outlineWidth: 3, outlineOffset: 2 }

export const noFocusRing = { outlineStyle: 'none' } as unknown as ViewStyle

export function pressWithSpace(press: PressableProps['onPress']): PressableProps {
  function onKeyDown(event: KeyboardEvent) {
    if (event.key !== ' ') return
    event.preventDefault()
    press?.(event as never)
  }
  return { onKeyDown } as PressableProps
}

export const currentPage = { 'aria-current': 'page' } as PressableProps

export const besideTheScreen = { visibility: 'hidden' } as ViewStyle

export const keepFocus = { onMouseDown: (event: MouseEvent) => event.preventDefault() } as PressableProps

export const takeFocus = (button: View | null) => button?.focus()

// A mouse that selects a text, or a finger that pulls a strip, would turn the page as well.
export const canSwipeTabs = false

// The browser scrolls to what gets the focus, even where the overflow is hidden.
export const isNeverScrolled = { overflow: 'clip' } as unknown as ViewStyle

export const wheel = (turn: (distance: number) => void) =>
  ({ onWheel: ({ deltaY }: WheelEvent) => deltaY && turn(deltaY) }) as ViewProps

const STEPS: Record<string, -1 | 1 | undefined> = { ArrowLeft: -1, ArrowRight: 1 }

/** In a text they move the cursor, and nothing turns behind a dialog. */
export function onArrowKey(press: (step: -1 | 1) => void) {
  function onKeyDown({ key, target }: KeyboardEvent) {
    const step = STEPS[key]
    if (step && !(target as Element).closest('input, textarea, dialog, [aria-modal]')) press(step)
  }
  window.addEventListener('keydown', onKeyDown)
  return () => window.removeEventListener('keydown', onKeyDown)
}

export function setOutOfReach(page: View | null, isOut: boolean) {
  if (page) (page as unknown as HTMLElement).inert = isOut
}

// Older browsers scroll the text inside the field.
export const growing = { fieldSizing: 'content' } as ViewStyle
