import { expect, test } from 'vitest'
test('store', async () => {
  const { store } = await import('../store/store')
  expect(store.getState().user.id).toBe(null)
})
