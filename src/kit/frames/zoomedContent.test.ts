import { expect, test } from 'vitest'
import { makeZoomedContent, type Place, WHOLE } from './zoomedContent'

test('what lies under the fingers stays there, as far as no edge comes into the frame', () => {
  let place = WHOLE
  const content = makeZoomedContent((next) => (place = next))
  content.fitInto({ width: 400, height: 800 })
  const seenAt = (x: number, y: number, { scale, ...moved }: Place) => [
    (x - 200 - moved.x) / scale,
    (y - 400 - moved.y) / scale,
  ]

  const finger = [100, 250] as const
  const seen = seenAt(...finger, place)
  for (const scaleChange of [2, 1.5, 0.8]) {
    content.pinch({ scaleChange, focalX: finger[0], focalY: finger[1] })
    expect(seenAt(...finger, place)).toEqual(seen.map((each) => expect.closeTo(each)))
  }

  content.move(5000, -5000)
  expect(place).toEqual({ scale: expect.closeTo(2.4), x: expect.closeTo(280), y: expect.closeTo(-560) })
  content.enlarge(0.1, { x: 0, y: 0 })
  expect(place).toEqual({ scale: 1, x: expect.closeTo(0), y: expect.closeTo(0) })
})
