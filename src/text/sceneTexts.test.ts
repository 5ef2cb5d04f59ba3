import dayjs from 'dayjs'
import utc from 'dayjs/plugin/utc'
import { afterEach, describe, expect, test, vi } from 'vitest'
import * as texts from './sceneTexts'

dayjs.extend(utc)

test.each([
  [{ int_ext: 1, location: 'KITCHEN' }, ' - INT KITCHEN'],
  [{ int_ext: 3 }, ' - INT_EXT'],
  [{ int_ext: 'INT/EXT', location: 'Barn' }, ' - INT/EXT Barn'],
  [{ int_ext: null, location: 'Barn' }, ' - Barn'],
  [{ int_ext: 0, location: null }, ''],
])('script location of %j', (scene, text) => {
  expect(texts.makeScriptLocation(scene)).toBe(text)
})

test.each([
  [{ shoot_time: 2, script_day: '4' }, 'N4', '- N4'],
  [{ shoot_time: 3 }, 'DAWN', '- DAWN'],
  [{ shoot_time: null, script_day: '12' }, '12', '- 12'],
  [{ shoot_time: 1, script_day: '3', script_month: '5', script_year: '24' }, 'D3, 5 24', '- D3, 5 24'],
  [{ script_month: '', script_year: '24' }, '24', '- 24'],
  [{}, '', ''],
])('script day and date of %j', (scene, text, afterNumber) => {
  expect(texts.makeScriptDayScriptDate(scene)).toBe(text)
  expect(texts.makeSceneNumberScriptDay(scene)).toBe(afterNumber)
})

test('a place is titled by what is known of it', () => {
  const scene = { scene_number: '101.12ABCDE', intExt: 'INT', location: 'Kitchen' }
  expect(texts.getSceneTitleFromDetails(scene)).toBe('101.12ABCDE - INT Kitchen')
  expect(texts.getSceneLocationFromDetails(scene)).toBe('INT KITCHEN')
  expect(texts.getSceneNumberFromDetails(scene)).toBe('101.12ABC...')
  expect(texts.getSceneNumberFromDetails(scene, false)).toBe('101.12ABCDE')
  expect(texts.getSceneNumberFromDetails({ scene_number: '101.12ABC' })).toBe('101.12ABC')
  expect(texts.getSetTitle({ number: '7', int_ext: 4, name: 'Barn' })).toBe('7 - EXT/INT Barn')
  expect(texts.getSetTitle({ number: null, int_ext: 0, name: 'Barn' })).toBe('Barn')
  expect(texts.getSetTitle(null) + texts.getSceneTitleFromDetails(undefined)).toBe('')
})

describe('the shoot day', () => {
  afterEach(() => {
    vi.unstubAllEnvs()
  })

  test.each(['Pacific/Auckland', 'America/Los_Angeles'])('is the same date in %s', (zone) => {
    vi.stubEnv('TZ', zone)
    for (const stored of ['2026-03-05T00:00Z', '2026-03-05T12:00Z']) {
      const scene = { shoot_day: dayjs.utc(stored) }
      expect(texts.makeShootDate(scene, 'DD/MM/YYYY')).toBe('05/03/2026')
      expect(texts.isShotBeforeToday(scene, '2026-03-05')).toBe(false)
      expect(texts.isShotBeforeToday(scene, '2026-03-06')).toBe(true)
    }
  })

  test('may be unknown', () => {
    expect(texts.makeShootDate({ shoot_day: null }, 'DD/MM/YYYY')).toBe('TBD')
    expect(texts.isShotBeforeToday({ shoot_day: null }, '2026-03-05')).toBe(false)
  })
})
