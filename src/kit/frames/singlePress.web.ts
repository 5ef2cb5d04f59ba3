import { useLayoutEffect } from 'react'

/** As long as two quick presses take, in milliseconds. */
const PAIR = 400
/** So near to each other a finger presses twice at one place, in pixels. */
const PLACE = 25

let lastPress = new MouseEvent('click')
let changedAt = 0

/** Of two quick presses the second does nothing on what has opened, nor on what lay below it: it was meant for neither. */
export function useSinglePress(isOpen: boolean) {
  useLayoutEffect(() => {
    if (!isOpen) return
    markChange()
    return markChange
  }, [isOpen])
}

const markChange = () => void (changedAt = performance.now())

window.addEventListener(
  'click',
  (press) => {
    const isMeantForFormer = lastPress.timeStamp < changedAt && press.timeStamp < changedAt + PAIR
    if (isMeantForFormer && isRepeated(press)) press.stopPropagation()
    else lastPress = press
  },
  true,
)

/** A mouse counts its presses, but each one of a finger on an iPhone is a first one. A key is at no place. */
function isRepeated({ pointerType, detail, clientX, clientY }: PointerEvent) {
  if (pointerType === 'mouse' || detail === 0) return detail > 1
  return Math.hypot(clientX - lastPress.clientX, clientY - lastPress.clientY) < PLACE
}
