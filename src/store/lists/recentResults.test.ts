import { expect, test } from 'vitest'
import { TYPES_BY_TABLE } from '../../entities/exchangedTypes'
import { removeRecentEntities, type SearchResult } from '../../repositories/search'
import { recentEntityReducer } from './recentResults'

test('of inventory that was viewed only what was deleted goes, not things of other kinds with its number', () => {
  const coat = { type: 'inventory', id: 'coat', api_id: 5, department: 1 } as const
  const lamp = { type: 'inventory', id: 'lamp', api_id: 5, department: 6 } as const
  const scene = { type: 'scene', id: 5, api_id: 5 } as const
  const viewed: SearchResult[] = [coat, lamp, scene]
  const afterDeletion = (table: string) => {
    const webData = [{ type_id: TYPES_BY_TABLE.get(table)!.id, thing_id: 5 }]
    return recentEntityReducer({ 1: viewed }, removeRecentEntities({ episodic_Id: 1, webData }))[1]
  }
  expect(afterDeletion('changes')).toEqual(viewed)
  expect(afterDeletion('episodic_props')).toEqual([coat, scene])
})
