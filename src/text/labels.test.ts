import { expect, test } from 'vitest'
import { getChangeNumDisplay, getChangeTag, getLookTag } from './labels'
import { sortPictures } from './orderings'

test.each([
  [{ change_num: '4', first_name: 'ANNA', prod_num: '101' }, 'Ch. 4 - ANNA - Ep. 101', '4 Look - ANNA - Ep. 101'],
  [{ change_num: '4', prod_num: '101' }, 'Ch. 4 - Ep. 101', '4 Look - Ep. 101'],
  [{ change_num: null, first_name: 'ANNA' }, 'Ch. - ANNA', ' Look - ANNA'],
  [{}, 'Ch.', ' Look'],
])('tags of %j', (row, change, look) => {
  expect(getChangeTag(row)).toBe(change)
  expect(getLookTag(row)).toBe(look)
})

test('a change without a number shows none', () => {
  expect(getChangeNumDisplay({ change_num: '4' }, 'CHANGE')).toBe('Change 4')
  expect(getChangeNumDisplay({ change_num: '4' }, 'LOOK')).toBe('4 Look')
  expect(getChangeNumDisplay({}, 'LOOK')).toBe('')
})

test('pictures are sorted by department, main photos first, then by age; those without a date keep their order', () => {
  const pictures = [
    { id: 'set', department: 5, main_photo: 1, date_created: '2024-01-01T00:00:00.000Z' },
    { id: 'undated 1', department: 1 },
    { id: 'undated 2', department: 1, main_photo: 0 },
    { id: 'new', department: 1, date_created: '2024-02-02T00:00:00.000Z' },
    { id: 'old', department: 1, date_created: '2024-02-01T00:00:00.000Z' },
    { id: 'main of character', department: 1, char_main_photo: 1, date_created: '2024-01-01T00:00:00.000Z' },
    { id: 'main of scene', department: 1, main_photo: 1, date_created: '2024-03-01T00:00:00.000Z' },
  ]
  const ids = (characterFirst: boolean) => sortPictures(pictures, characterFirst).map(({ id }) => id)
  const others = ['old', 'new', 'undated 1', 'undated 2', 'set']
  expect(ids(false)).toEqual(['main of scene', 'main of character', ...others])
  expect(ids(true)).toEqual(['main of character', 'main of scene', ...others])
})
