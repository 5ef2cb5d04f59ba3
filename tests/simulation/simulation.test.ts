import { expect, test } from 'vitest'
import { playDays } from './playDays'

test('after any day of shooting all devices and the server agree', async () => {
  const problems: string[] = []
  await playDays(1, 100, ({ seed, problems: [first] }) => {
    if (first) problems.push(`${first}\nThe whole day: npm run simulate -- 1 ${seed}`)
  })
  expect(problems.join('\n\n')).toBe('')
})
