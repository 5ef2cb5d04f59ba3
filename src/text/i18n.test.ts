import { expect, test, vi } from 'vitest'

const deviceLocale = vi.hoisted(() => vi.fn(() => 'fr_CA'))
vi.mock('../platform/device/deviceLocale', () => ({ deviceLocale }))

import { english } from './english'
import i18n, { detectLanguage, listFormat, type TextKey } from './i18n'

const name = `<b>Q&A's</b> 1/2 $& $t(common.ok)`

test.each<[key: string, values: Record<string, unknown> | undefined, text: string]>([
  ['sceneViewScreen.title', { number: name }, `Scene ${name}`],
  ['setPieceForm.removeConfirm', { setPiece: name, set: 7 }, `Are you sure you want to remove ${name} from Set 7?`],
  ['sceneViewScreen.title', { number: null }, 'Scene '],
  ['sceneViewScreen.title', undefined, 'Scene '],
  ['actions.removeFromEntity', { entity: 'Scene', context: 'question' }, 'Remove from Scene?'],
  ['actions.removeFromEntity', { entity: 'Scene' }, 'Remove from Scene'],
  ['editActorForm.fitting_date', { context: 'placeholder' }, 'Choose Date'],
  ['editActorForm.height', { context: 'placeholder' }, 'Height'],
  ['sets.setTypes.Unspecified', undefined, ''],
  ['types.Episodes: new', undefined, 'types.Episodes: new'],
])('on a French device %s with %o reads "%s"', (key, values, text) => {
  expect(i18n.t(key as TextKey, values)).toBe(text)
})

test('every placeholder of the catalogue can be filled', () => {
  const malformed = textsOf(english).filter((text) => /[{}]/.test(text.replace(/{{(- )?\w+}}/g, '')))
  expect(malformed).toEqual([])
})

test('a list reads as one phrase', () => {
  expect(listFormat(['Props'])).toBe('Props')
  expect(listFormat(['Costume', 'Props'])).toBe('Costume and Props')
  expect(listFormat(['Costume', 'Hair', 'Makeup'])).toBe('Costume, Hair and Makeup')
})

test.each([
  ['fr_CA', 'fr'],
  ['de-DE', 'de'],
  ['', 'en'],
])('the locale "%s" gives the language "%s"', (locale, language) => {
  deviceLocale.mockReturnValueOnce(locale)
  expect(detectLanguage()).toBe(language)
})

function textsOf(group: object): string[] {
  return Object.values(group).flatMap((value) => (typeof value === 'string' ? value : textsOf(value)))
}
