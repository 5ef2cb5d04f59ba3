import { expect, test, vi } from 'vitest'
import { Vendor } from '../../entities/people'
import { startTransaction } from '../../database'
import { entries } from '../../platform/storage/keyValueStorage.node'
import { getLeftPlaces, keepText, storeAllTexts } from '../../repositories/notes'
import { getUpdatedData } from '../upload/changeSet'
import type { AuthState } from './authState'
import { leaveDamagedDatabase, remoteWipe } from './remoteWipe'

test('what a sync reads while the device is wiped is not taken for something to delete at the server', async () => {
  await startTransaction((manager) => manager.save(new Vendor({ episodic_id: 1, name: 'Kite', dirty: 1 })))
  const reading = getUpdatedData(1)
  await remoteWipe()
  expect(await reading).toHaveLength(1)
  expect(await getUpdatedData(1)).toEqual([])
})

test('what is typed while the database is damaged waits for its place to be downloaded again', async () => {
  const save = vi.fn()
  keepText('note', 'Wet boots', '', { save, readThing: async () => undefined, tellFailure: () => {}, pause: 0 })
  const state = { user: { id: 1 } } as AuthState
  await leaveDamagedDatabase()(vi.fn(), () => state)
  await storeAllTexts()
  expect(save).not.toHaveBeenCalled()
  expect(getLeftPlaces()).toEqual(['note'])
})

test('a wipe takes what somebody is typing too', async () => {
  keepText('note', 'Wet boots', '', { save: () => {}, readThing: async () => undefined, tellFailure: () => {} })
  await expect.poll(() => entries.get('unsavedTexts')).toContain('Wet boots')
  await remoteWipe()
  expect(entries.has('unsavedTexts')).toBe(false)
})
