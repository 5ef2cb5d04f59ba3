import { randomFillSync } from 'node:crypto'
import { expect, test, vi } from 'vitest'

vi.mock('expo-crypto', () => ({ getRandomValues: randomFillSync }))

test('ids are random UUIDs, and none comes again', async () => {
  const phones = './uuid.ts'
  const { randomUUID } = (await import(phones)) as typeof import('./uuid')
  const ids = Array.from({ length: 2000 }, randomUUID)
  expect(new Set(ids).size).toBe(2000)
  expect(ids.filter((id) => !/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/.test(id))).toEqual(
    [],
  )
})
