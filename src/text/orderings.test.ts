import dayjs from 'dayjs'
import { describe, expect, test } from 'vitest'
import {
  changeSort,
  characterChangeSort,
  characterCompare,
  characterEpisodicSort,
  compareCharNumbers,
  customCharacterCompare,
  prodCompare,
  setNumberNameCompare,
  stringCompare,
} from './orderings'
import { SceneSorter } from './sceneSorter'

const shuffled = <T>(items: readonly T[]) => items.map((_, index) => items[(index * 11 + 3) % items.length]!)

test('numbers in texts go by value; what is missing comes last', () => {
  const numbers = ['2', '10', '10A', '10b', '012', '12', '101.2', '101.10']
  const sorted = [...numbers, 'Anna', ' élodie', 'Guard 2', 'Guard 10', 'MULTI', null]
  expect(shuffled(sorted).sort(stringCompare)).toEqual(sorted)
  expect(stringCompare(' Anna', 'anna ')).toBe(0)
  expect(stringCompare('', null)).toBe(0)
})

describe('characters', () => {
  test('principals by number, then the others', () => {
    const sorted = [
      { is_primary: 1, char_num: '2', first_name: 'Zoe' },
      { is_primary: 1, char_num: '10', first_name: 'Anna' },
      { is_primary: 1, char_num: null, char_num_by_prod: 1, first_name: 'Bea' },
      { is_primary: 1, char_num: '', first_name: 'Ada' },
      { is_primary: 0, char_num: null, first_name: 'Aaron' },
    ]
    expect(shuffled(sorted).sort(characterCompare)).toEqual(sorted)
  })

  test('in the index background characters go by name alone', () => {
    const sorted = [
      { is_primary: 1, char_num: '012', char_first_name: 'Zoe' },
      { is_primary: 1, char_num: '12', char_first_name: 'Anna', char_last_name: 'Ek' },
      { is_primary: 1, char_num: '12', char_first_name: 'Anna', char_last_name: 'Lund' },
      { is_primary: 1, char_num: null, char_first_name: 'Ada' },
      { is_primary: 0, char_num: '12', char_first_name: 'Guard 2' },
      { is_primary: 0, char_num: '5', char_first_name: 'Guard 10' },
      { is_primary: 0, char_num: '012', char_first_name: 'Nurse' },
    ]
    expect(shuffled(sorted).sort(customCharacterCompare)).toEqual(sorted)
  })

  test('a second sort only moves characters with the same number', () => {
    const rows = [
      { is_primary: 1, char_num: '1', char_first_name: 'B' },
      { is_primary: 1, char_num: '1', char_first_name: 'A' },
      { is_primary: 1, char_num: '0', char_first_name: 'A' },
    ]
    expect(rows.toSorted(compareCharNumbers)).toEqual([rows[1], rows[0], rows[2]])
  })
})

describe('changes', () => {
  const row = (
    prod_num: string | null,
    is_primary: number,
    char_num: string | null,
    first_name: string,
    change_num: string,
  ) => ({
    prod_num,
    is_primary,
    char_num,
    first_name,
    change_num,
  })

  test('by production, character and number', () => {
    const sorted = [
      row('9', 1, '2', 'ZOE', '10'),
      row('101', 1, '2', 'ZOE', '2'),
      row('101', 1, '2', 'ZOE', '2A'),
      row('101', 1, '10', 'ANNA', '1'),
      row('101', 0, null, 'GUARD', '1'),
      row(null, 1, '2', 'ZOE', '1'),
    ]
    expect(shuffled(sorted).sort(changeSort)).toEqual(sorted)
  })

  test('of one character by production and number, in a list that is sorted by character', () => {
    const sorted = [
      row('101', 1, '2', 'ZOE', '3'),
      row('102', 1, '2', 'ZOE', '1'),
      row('102', 1, '2', 'ZOE', '2'),
      row('101', 1, null, 'ANNA', '1'),
      row('101', 1, null, 'BEA', '1'),
      row('101', 0, '7', 'GUARD', '2'),
      row('101', 0, '8', 'GUARD', '10'),
    ]
    const byCharacter = sorted.toReversed().sort(characterCompare)
    expect(byCharacter).not.toEqual(sorted)
    expect(byCharacter.sort(characterEpisodicSort).sort(characterChangeSort)).toEqual(sorted)
  })
})

test('productions and sets', () => {
  const productions = [
    { api_id: 3, episode_num: '9' },
    { api_id: 1, episode_num: '10', prod_name: 'A' },
    { api_id: 2, episode_num: '10', prod_name: 'A' },
    { api_id: 4, prod_name: 'Pilot' },
  ]
  expect(shuffled(productions).sort(prodCompare)).toEqual(productions)
  const sets = [{ number: '2', name: 'B' }, { set_number: '10', name: 'A' }, { number: '10', name: 'B' }, { name: 'A' }]
  expect(shuffled(sets).sort(setNumberNameCompare)).toEqual(sets)
})

describe('scenes', () => {
  const productions = [
    { api_id: 1, episode_num: '10' },
    { api_id: 2, episode_num: '9' },
  ]
  const scene = (prod_id: number, scene_number: string | null, rest = {}) => ({
    api_id: 1,
    prod_id,
    scene_number,
    name: scene_number?.split('.').at(-1) ?? '1',
    ...rest,
  })

  test.each([
    [
      'name',
      false,
      [scene(2, '9.2'), scene(2, '9.10'), scene(2, '9.10A'), scene(2, '9.A10'), scene(1, '10.1'), scene(1, null)],
    ],
    [
      'name',
      true,
      [scene(2, '9.9Z'), scene(2, '9.A10'), scene(2, '9.B10'), scene(2, '9.10'), scene(2, '9.10A'), scene(2, '9.11')],
    ],
    [
      'shoot_day',
      false,
      [
        scene(2, '9.2', { shoot_day: '2024-02-09T18:00:00.000Z' }),
        scene(1, '10.1', { shoot_day: dayjs('2024-02-09T06:00:00.000Z') }),
        scene(2, '9.1', { shoot_day: '2024-02-10T06:00:00.000Z' }),
        scene(2, '9.1', { shoot_day: null }),
      ],
    ],
    [
      'script_date',
      false,
      [
        scene(2, '9.9', { script_year: '98', script_day: '30' }),
        scene(2, '9.8', { script_day: '3', shoot_time: 3 }),
        scene(2, '9.7', { script_day: '3', shoot_time: 1 }),
        scene(2, '9.6', { script_day: '3', shoot_time: 2 }),
        scene(2, '9.5', { script_day: '12' }),
        scene(2, '9.4'),
      ],
    ],
  ] as const)('by %s, with letters in front of numbers %s', (sortBy, alpha, sorted) => {
    const scenes = shuffled<(typeof sorted)[number]>(sorted)
    const sort = (sortOrder: 'asc' | 'desc') =>
      new SceneSorter({ scenes, productions, sortBy, sortOrder, alpha }).sort()
    expect(sort('asc')).toEqual(sorted)
    expect(sort('desc')).toEqual(sorted.toReversed())
  })
})
