import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { listen } from './listen'

const { resolve } = createRequire(import.meta.url)

async function findPort(): Promise<number> {
  const listener = await listen(() => Promise.reject(), 0)
  const { port } = listener.address() as AddressInfo
  listener.close()
  return port
}

test('what was answered is there after a restart, and a new beginning gives no id again', async () => {
  const port = await findPort()
  // The server keeps its data below the folder that it is started in.
  const cwd = mkdtempSync(join(tmpdir(), 'start-'))
  let server: ChildProcess
  const start = async (settings = {}) => {
    const typescript = ['tsx/cjs', '../scripts/nodeVariants.cjs'].flatMap((name) => ['--require', resolve(name)])
    const env = { ...process.env, PORT: String(port), ...settings }
    server = spawn(process.execPath, [...typescript, resolve('./index.ts')], {
      cwd,
      env,
      stdio: ['ignore', 'pipe', 'inherit'],
    })
    await once(server.stdout!, 'data')
  }
  const kill = async () => {
    server.kill('SIGKILL')
    await once(server, 'exit')
  }
  onTestFinished(async () => {
    await kill()
    rmSync(cwd, { recursive: true })
  })

  const post = (route: string, body: string | URLSearchParams, authorization: string) =>
    fetch(`http://127.0.0.1:${port}/?r=${route}`, {
      method: 'POST',
      body: body as BodyInit,
      headers: { authorization },
    })
  const signIn = async () => {
    const account = { username: 'demo@example.com', password: '6c5ac7b4d3bd3311f033f971196cfa75' }
    const response = await post('apiv6/login', new URLSearchParams(account), 'Basic any')
    return (await response.json()) as { user: { id: number }; access_token: string }
  }

  await start()
  const { user, access_token } = await signIn()
  /** A device that never gets the answer sends its new item again. */
  const addItem = async () => {
    const item = { id: 'scarf', api_id: null, episodic_id: user.id, name: 'Silk scarf' }
    const question = {
      user_id: user.id,
      // The first show has the same number as the first user.
      episodic_id: user.id,
      last_sync_times: { ep_last_sync_times: [], ref_last_sync_times: [] },
      json: [{ class: 'EpisodicItems', data: [item] }],
      synced: true,
    }
    const response = await post('apiv6/sync', JSON.stringify(question), `Bearer ${access_token}`)
    return response.ok ? ((await response.json()) as { save: object }).save : response.status
  }
  const answer = await addItem()
  expect(answer).toEqual({ EpisodicItems: [{ id: 'scarf', api_id: expect.any(Number) }] })
  await kill()
  await start()
  expect(await addItem()).toEqual(answer)

  await kill()
  await start({ NEW: '1' })
  expect(await addItem()).toBe(401)
  expect((await signIn()).user.id).toBeGreaterThan(user.id + 1000)
})
