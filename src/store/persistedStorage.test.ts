import { expect, test, vi } from 'vitest'
import { entries, keyValueStorage } from '../platform/storage/keyValueStorage.node'
import { persistedStorage } from './persistedStorage'

test('a slow device ends with the newest of each slice, and writes nothing twice', async () => {
  const written: string[] = []
  vi.spyOn(keyValueStorage, 'set').mockImplementation(async (name, text) => {
    written.push(text)
    await new Promise((resolve) => setTimeout(resolve, 400))
    entries.set(name, text)
  })
  const storage = persistedStorage(['scenes', 'settings'])
  const scenes = ['12A']
  void storage.setItem('store', { scenes, settings: 'old' })
  await expect.poll(() => written).toContain('["12A"]')
  await storage.setItem('store', { scenes, settings: 'new' })

  expect(await persistedStorage(['scenes', 'settings']).getItem('store')).toEqual({ scenes, settings: 'new' })
  expect(written).toEqual(['["12A"]', '"old"', '"new"'])
})

test('a slice that is damaged costs no other', async () => {
  entries.set('store/scenes', '["12')
  entries.set('store/settings', '"new"')
  expect(await persistedStorage(['scenes', 'settings']).getItem('store')).toEqual({ settings: 'new' })
})
