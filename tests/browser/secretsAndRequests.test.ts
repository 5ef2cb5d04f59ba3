import { expect, test, untilReady } from './page'

test.beforeEach(async ({ site, page }) => {
  await page.goto(site.address)
  await untilReady(page)
})

test('secrets are still there after a reload, and can’t be read from the browser’s storage', async ({ page }) => {
  await page.evaluate(() => testHooks.secureStorage.set('pin', 'former'))
  await page.evaluate(() => testHooks.secureStorage.set('pin', 'secret 0123'))
  await page.reload()
  await untilReady(page)
  const seen = await page.evaluate(async () => {
    const { secureStorage } = testHooks
    const database = await new Promise<IDBDatabase>((resolve) => {
      const request = indexedDB.open('credentials')
      request.onsuccess = () => resolve(request.result)
    })
    const stored = await new Promise<{ key: CryptoKey; content: ArrayBuffer }>((resolve) => {
      const request = database.transaction('entries').objectStore('entries').get('pin')
      request.onsuccess = () => resolve(request.result)
    })
    database.close()
    const value = await secureStorage.get('pin')
    await secureStorage.remove('pin')
    return {
      values: [value, await secureStorage.get('pin')],
      keyIsGivenOut: await crypto.subtle.exportKey('raw', stored.key).then(
        () => true,
        () => false,
      ),
      content: new TextDecoder('latin1').decode(stored.content),
    }
  })
  expect(seen).toMatchObject({ values: ['secret 0123', null], keyIsGivenOut: false })
  expect(seen.content).not.toContain('0123')
})

test('requests send files and store replies', async ({ page, context }) => {
  let form = ''
  await page.route('**/photos', async (route, request) => {
    form = request.postDataBuffer()!.toString('latin1')
    await route.fulfill({ status: 201, body: 'x'.repeat(3_000_000) })
  })
  const send = () =>
    page.evaluate(async () => {
      const { fileSystem, sendRequest } = testHooks
      const photo = `${fileSystem.cache}/photo`
      const reply = `${fileSystem.cache}/reply`
      await fileSystem.write(photo, new Uint8Array([0xff, 0xd8, 0]))
      const response = await sendRequest({
        method: 'POST',
        url: '/photos',
        body: [
          { name: 'file', filePath: photo, fileName: 'a.jpg' },
          { name: 'user_id', value: '7' },
        ],
        toFile: reply,
      }).catch((error: Error) => error.message)
      const size = await fileSystem.size(reply)
      return typeof response === 'string' ? [response, size] : [response.status, size, (await response.text()).length]
    })
  expect(await send()).toEqual([201, 3_000_000, 3_000_000])
  expect(form).toMatch(/name="file"; filename="a.jpg"[^]*\r\n\r\n\xff\xd8\0\r\n[^]*name="user_id"\r\n\r\n7\r\n/)

  await page.unroute('**/photos')
  await context.setOffline(true)
  expect(await send()).toEqual(['Network request failed', 0])
})
