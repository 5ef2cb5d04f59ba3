import type { View } from 'react-native'
import { middleOfPinch, type Point } from '../controls/keyboard'

/** How the content lies in its frame: enlarged around its middle, then moved. */
export type Place = { scale: number; x: number; y: number }

export const WHOLE: Place = { scale: 1, x: 0, y: 0 }
export const LARGEST = 10

const within = (value: number, least: number, most: number) => Math.min(Math.max(value, least), most)

/** What is enlarged by fingers or the wheel. `show` is told of each new place. */
export function makeZoomedContent(show: (place: Place, isSmooth: boolean) => void) {
  let view: View | null = null
  let frame = { width: 0, height: 0 }
  let place = WHOLE

  /** No edge of the content comes into the frame. */
  function put({ scale, x, y }: Place, isSmooth = false) {
    const room = { x: ((scale - 1) * frame.width) / 2, y: ((scale - 1) * frame.height) / 2 }
    place = { scale, x: within(x, -room.x, room.x), y: within(y, -room.y, room.y) }
    show(place, isSmooth)
  }

  /** What is seen at the point stays there. */
  function enlarge(times: number, point: Point, isSmooth?: boolean) {
    const scale = within(place.scale * times, 1, LARGEST)
    const stay = (former: number, fromMiddle: number) => fromMiddle - ((fromMiddle - former) * scale) / place.scale
    put({ scale, x: stay(place.x, point.x - frame.width / 2), y: stay(place.y, point.y - frame.height / 2) }, isSmooth)
  }

  return {
    setView: (next: View | null) => void (view = next),
    fitInto(size: { width: number; height: number }) {
      frame = size
      put(place)
    },
    enlarge,
    pinch: (event: { scaleChange: number; focalX: number; focalY: number }) =>
      enlarge(event.scaleChange, middleOfPinch(event, view)),
    move: (x: number, y: number) => put({ ...place, x: place.x + x, y: place.y + y }),
    /** Enlarges it so many times, or shows the whole again. */
    toggle: (times: number, point: Point) => (place.scale > 1 ? put(WHOLE, true) : enlarge(times, point, true)),
  }
}
