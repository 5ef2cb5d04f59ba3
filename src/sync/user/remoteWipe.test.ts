import { expect, test, vi } from 'vitest'
import { Vendor } from '../../entities/people'
import { insertRow, startTransaction } from '../../database'
import { photoLibrary } from '../../platform/device/photoLibrary'
import { files } from '../../platform/storage/fileSystem.node'
import { keyValueStorage } from '../../platform/storage/keyValueStorage'
import { entries } from '../../platform/storage/keyValueStorage.node'
import { sqlite } from '../../platform/storage/sqlite'
import { getLeftPlaces, keepText, storeAllTexts } from '../../repositories/notes'
import { getFilePathNoWatermarking, getNewPhotosPath } from '../../repositories/pictures'
import { returnWaitingPhotos } from '../photos/returnedPhotos'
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

test.each([
  ['while the database is set aside', () => vi.spyOn(sqlite, 'setAside')],
  ['right after that', () => vi.spyOn(keyValueStorage, 'remove')],
  ['before the photos are back', () => vi.spyOn(photoLibrary, 'saveFile')],
])('photos that were not sent are in the camera again, though the application ended %s', async (_, step) => {
  files.clear()
  const names = ['a.jpg', 'b.jpg']
  const rows = names.map((file_name) => insertRow('pictures', { file_name, upload: 1, last_updated_user: 1 }))
  await startTransaction((manager) => manager.batch(rows))
  for (const name of names) files.set(getFilePathNoWatermarking(name), new Uint8Array([1]))
  const start = async () => {
    await leaveDamagedDatabase()(vi.fn(), () => ({ user: { id: 1 } }) as AuthState)
    await returnWaitingPhotos()
  }
  step().mockRejectedValueOnce(new Error('The application has ended'))
  await start().catch(() => {})
  await start()
  const returned = [...files.keys()].filter((path) => path.startsWith(getNewPhotosPath(1)))
  expect(returned.sort()).toEqual(names.map((name) => `${getNewPhotosPath(1)}/${name}`))
})

test('a wipe takes what somebody is typing too', async () => {
  keepText('note', 'Wet boots', '', { save: () => {}, readThing: async () => undefined, tellFailure: () => {} })
  await expect.poll(() => entries.get('unsavedTexts')).toContain('Wet boots')
  await remoteWipe()
  expect(entries.has('unsavedTexts')).toBe(false)
})
