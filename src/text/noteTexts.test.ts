import { expect, test } from 'vitest'
import { joinTexts } from './noteTexts'

test.each([
  ['Lamp', 'Clock', 'Lamp\nClock'],
  ['Lamp\nClock', 'Clock\nDoor', 'Lamp\nClock\nDoor'],
  ['', 'Clock ', 'Clock '],
  ['Lamp', '', 'Lamp'],
  ['Lamp\n\nDoor', 'Clock\n\nHat', 'Lamp\n\nDoor\nClock\n\nHat'],
  // One of them was read while somebody typed it.
  ['Lamp\nDoor', 'Lamp, lit', 'Lamp, lit\nDoor'],
  ['Lamp is lit', 'Lamp is l\nClock', 'Lamp is lit\nClock'],
  ['Hat', 'Hatpin', 'Hat\nHatpin'],
])('%j and %j become %j', (first, second, joined) => {
  expect(joinTexts(first, second)).toBe(joined)
})
