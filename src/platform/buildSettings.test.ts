import { expect, test, vi } from 'vitest'
import configure from '../../app.config'

test('a build has the settings of `.env`, though it asks for its configuration once before it reads that file', () => {
  expect(configure().extra).toMatchObject({ SUPPORT_PHONE: '555-555-0100' })
  vi.stubEnv('SUPPORT_PHONE', '7')
  expect(configure().extra).toMatchObject({ SUPPORT_PHONE: '7' })
  vi.unstubAllEnvs()
})
