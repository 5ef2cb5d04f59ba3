import { defineConfig } from '@playwright/test'
import { findChromium } from './scripts/chromium.mjs'
import './scripts/nodeVariants.cjs'

export default defineConfig({
  testDir: 'tests/browser',
  globalSetup: './scripts/buildTestPage.mjs',
  // It is emptied at the start.
  outputDir: 'test-results/browser',
  fullyParallel: true,
  workers: 4,
  // Other work goes on beside the tests: the limits only end what hangs.
  timeout: 600_000,
  expect: { timeout: 120_000 },
  reporter: [['list'], ['json', { outputFile: 'test-results/browser/report.json' }]],
  use: {
    viewport: { width: 390, height: 844 },
    actionTimeout: 120_000,
    screenshot: 'only-on-failure',
    launchOptions: {
      executablePath: findChromium(),
      args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
    },
  },
})
