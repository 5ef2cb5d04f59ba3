import { expect, test } from 'vitest'
import { getDepartmentId } from '../../entities/departments/departmentList'
import { fieldVisibitlityReducer, isFieldShown, toggleVisibilityFields } from './fieldVisibility'

const [SHOW, OTHER] = [7, 8]
const [CM, PR] = [getDepartmentId('CM'), getDepartmentId('PR')]

test('a field is hidden in one show and one department, both dates together, names and photos never', () => {
  const pressed = ['CO', 'FD', 'PH', 'BR', 'BR']
  const choices = pressed.reduce(
    (state, field) => fieldVisibitlityReducer(state, toggleVisibilityFields(field, SHOW, 'PR')),
    fieldVisibitlityReducer(undefined, { type: '' }),
  )
  const shown = (departmentId: number | undefined, episodicId: number) =>
    ['NA', 'PH', 'CO', 'BR', 'FD', 'TD'].filter((field) => isFieldShown(choices, field, departmentId, episodicId))
  expect(shown(PR, SHOW)).toEqual(['NA', 'PH', 'BR'])
  for (const [departmentId, episodicId] of [[PR, OTHER] as const, [CM, SHOW] as const, [undefined, SHOW] as const]) {
    expect(shown(departmentId, episodicId)).toHaveLength(6)
  }
})
