import { expect, test } from 'vitest'
import * as colours from './colours'

const texts = [
  'BLUE',
  'RED',
  'RED_BUTTON',
  'DARK_ORANGE',
  'GRAY_DARK',
  'GRAY_SELECTED',
  'GRAY_TEXT',
  'GRAY_PAST',
  'GRAY_LIGHT_BACKGROUND',
] as const
const fillsUnderWhite = ['BLUE', 'OCEAN_BLUE', 'RED', 'GRAY_DARK'] as const

test('texts can be read in bright light, and the outline of a field be seen', () => {
  const contrasts = [
    ...texts.flatMap((name) => [[name, 'WHITE', 4.5] as const, [name, 'GRAY_BACKGROUND', 4.5] as const]),
    ...fillsUnderWhite.map((name) => ['WHITE', name, 4.5] as const),
    ['GRAY_INPUT_BORDER', 'GRAY_BACKGROUND', 3] as const,
  ]
  expect(contrasts.filter(([front, back, least]) => contrast(colours[front], colours[back]) < least)).toEqual([])
})

function contrast(front: string, back: string) {
  const [lighter = 0, darker = 0] = [luminance(front), luminance(back)].sort((a, b) => b - a)
  return (lighter + 0.05) / (darker + 0.05)
}

function luminance(colour: string) {
  const [red = 0, green = 0, blue = 0] = [1, 3, 5].map((at) => {
    const part = parseInt(colour.slice(at, at + 2), 16) / 255
    return part <= 0.04 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4
  })
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue
}
