import { test as base, type Page } from '@playwright/test'
import type { TestHooks } from '../../src/app/testHooks'
import { serveFile } from '../../server/files'
import { listen } from '../../server/listen'

declare global {
  var testHooks: TestHooks
}

export { expect } from '@playwright/test'

interface Site {
  address: string
  /** The built page that it serves. */
  folder: string
  stop(): Promise<void>
}

/** Each test has a server, and so a storage, of its own. */
export const test = base.extend<{ site: Site }>({
  site: async ({}, use) => {
    const server = await listen((request) => serveFile(site.folder, request), 0)
    const { port } = server.address() as { port: number }
    const site: Site = {
      address: `http://127.0.0.1:${port}`,
      folder: 'dist/test',
      async stop() {
        server.closeAllConnections()
        await new Promise((resolve) => server.close(resolve))
      },
    }
    await use(site)
    await site.stop()
  },
})

export const isReady = (page: Page) => page.getByText('The database is ready').waitFor()

/** The service worker has taken in all files of the build. */
export const isKept = (page: Page) => page.evaluate(async () => void (await navigator.serviceWorker.ready))
