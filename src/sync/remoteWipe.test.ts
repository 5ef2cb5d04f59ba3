import { expect, test } from 'vitest'
import { Vendor } from '../database/people'
import { startTransaction } from '../localDatabase'
import { getUpdatedData } from './changeSet'
import { remoteWipe } from './remoteWipe'

test('what a sync reads while the device is wiped is not taken for something to delete at the server', async () => {
  await startTransaction((manager) => manager.save(new Vendor({ episodic_id: 1, name: 'Kite', dirty: 1 })))
  const reading = getUpdatedData(1)
  await remoteWipe()
  expect(await reading).toHaveLength(1)
  expect(await getUpdatedData(1)).toEqual([])
})
