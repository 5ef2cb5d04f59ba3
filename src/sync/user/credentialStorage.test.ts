import { beforeEach, expect, test, vi } from 'vitest'
import { entries, secureStorage } from '../../platform/storage/secureStorage.node'
import { credentialStorage } from './credentialStorage'

const tokens = { accessToken: 'a', expiresOn: '2030-01-01 10:00:00', refreshToken: 'r' }

beforeEach(() => entries.clear())

test('entries are replaced, removed, and null when there are none', async () => {
  expect(await credentialStorage.getTokens()).toBeNull()
  expect(await credentialStorage.getPin()).toEqual([null, null])
  await credentialStorage.setTokens({ ...tokens, accessToken: 'former' })
  await credentialStorage.setTokens(tokens)
  await credentialStorage.setPin('0123')
  expect(await credentialStorage.getTokens()).toEqual(tokens)
  expect(await credentialStorage.getPin()).toEqual([null, '0123'])
  await credentialStorage.removeTokens()
  await credentialStorage.removePin()
  expect(entries.size).toBe(0)
})

test('calls for tokens fail, those for the PIN give the error', async () => {
  const error = new Error('locked')
  for (const call of ['get', 'set', 'remove'] as const) vi.spyOn(secureStorage, call).mockRejectedValue(error)
  await expect(credentialStorage.getTokens()).rejects.toBe(error)
  await expect(credentialStorage.setTokens(tokens)).rejects.toBe(error)
  await expect(credentialStorage.removeTokens()).rejects.toBe(error)
  expect(await credentialStorage.getPin()).toEqual([error])
  expect(await credentialStorage.setPin('0123')).toEqual([error])
  expect(await credentialStorage.removePin()).toEqual([error])
  vi.restoreAllMocks()
})

test('a damaged record fails without giving away what it holds', async () => {
  entries.set('Marlowen_tokens', 'secret')
  await expect(credentialStorage.getTokens()).rejects.toThrow(/^((?!secret).)*$/)
})
