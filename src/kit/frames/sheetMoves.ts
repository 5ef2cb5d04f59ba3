import type { BottomSheetModal } from '@gorhom/bottom-sheet'
import { createRef, type PropsWithChildren } from 'react'
import { createShown } from './createShown'

/**
 * Opens and closes one sheet. The library may never again open a sheet that was closed before it began to come up, and
 * doesn't open one that is still sliding away. So both wait until the sheet is ready for the next move.
 */
export function createSheetMoves() {
  const sheet = createRef<BottomSheetModal>()
  const presence = createShown<true>()
  let place: 'away' | 'coming' | 'up' | 'leaving' = 'away'
  let isWanted = false
  // `sheet` forgets the sheet when its screen closes, but the sheet still has to slide away.
  let opened: BottomSheetModal | null = null

  function move() {
    if (isWanted && place === 'away') {
      place = 'coming'
      presence.set(true)
      opened = sheet.current
      opened?.present()
    } else if (!isWanted && place === 'up') {
      dismiss()
    }
  }

  function dismiss() {
    place = 'leaving'
    opened?.dismiss()
  }

  function setWanted(value: boolean) {
    isWanted = value
    move()
  }

  /** The sheet begins to move. Until it has moved, the library would ignore `dismiss`, so this function doesn't call `move`. */
  function onAnimate(_from: number, to: number) {
    if (place === 'coming' && to >= 0) place = 'up'
  }

  /** The sheet has arrived. The library leaves out `onAnimate` on phones that reduce motion, and sometimes on busy ones. */
  function onChange(index: number) {
    if (index < 0) return
    if (place === 'coming') place = 'up'
    move()
  }

  /** Call this once the sheet has slid away. Returns whether the user has closed it by a swipe, or by a press beside it. */
  function leave(): boolean {
    const isClosedByUser = place !== 'leaving'
    place = 'away'
    presence.set(null)
    setWanted(isWanted && !isClosedByUser)
    return isClosedByUser
  }

  /**
   * Removes the sheet once it has slid away. If its screen renders at that moment, the library renders the sheet again, closed.
   * That sheet would stay, and never open any more.
   */
  const Container = ({ children }: PropsWithChildren) => (presence.useShown() ? children : null)

  return {
    setWanted,
    leave,
    isUp: () => place === 'up',
    /** Call this when the screen closes. Otherwise a sheet that was just opened would come up over the next screen. */
    abandon: () => void (place === 'coming' && dismiss()),
    props: { ref: sheet, containerComponent: Container, onAnimate, onChange },
  }
}
