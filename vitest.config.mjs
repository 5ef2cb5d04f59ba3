import { defineConfig } from 'vitest/config'

// Far from UTC, and by half an hour: faults with time zones show.
process.env.TZ = 'America/St_Johns'

export default defineConfig({
  // Platform modules have a variant for Node.
  resolve: { extensions: ['.node.ts', '.ts', '.tsx', '.js', '.mjs', '.json'] },
  test: {
    include: ['{src,server,tests}/**/*.test.ts'],
    exclude: ['tests/browser/**'],
    // Other work goes on beside the tests: the limits only end what hangs.
    testTimeout: 600_000,
    hookTimeout: 600_000,
    expect: { poll: { timeout: 60_000 } },
  },
})
