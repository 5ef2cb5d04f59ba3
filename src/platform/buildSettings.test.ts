import { expect, test, vi } from 'vitest'
import configure from '../../app.config'

test('a build has what `.env` says, though that is read after its configuration was asked for', () => {
  expect(configure().extra).toMatchObject({ SUPPORT_PHONE: '555-555-0100' })
  vi.stubEnv('SUPPORT_PHONE', '7')
  expect(configure().extra).toMatchObject({ SUPPORT_PHONE: '7' })
  vi.unstubAllEnvs()
})
