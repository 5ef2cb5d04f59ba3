import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test, vi } from 'vitest'
import { listen } from './listen'

// It starts the server three times, each time as a process of its own.
vi.setConfig({ testTimeout: 120_000 })

const { resolve } = createRequire(import.meta.url)
const typescript = ['tsx/cjs', '../scripts/nodeVariants.cjs'].flatMap((name) => ['--require', resolve(name)])

/** The server keeps its data below the folder that it is started in. */
const cwd = mkdtempSync(join(tmpdir(), 'start-'))
let port: number
let server: ChildProcess | undefined

async function start(settings = {}) {
  const env = { ...process.env, PORT: String(port), ...settings }
  server = spawn(process.execPath, [...typescript, resolve('./index.ts')], {
    cwd,
    env,
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  await once(server.stdout!, 'data')
}

async function kill() {
  server!.kill('SIGKILL')
  await once(server!, 'exit')
}

afterAll(() => {
  server?.kill('SIGKILL')
  rmSync(cwd, { recursive: true })
})

async function findPort(): Promise<number> {
  const listener = await listen(() => Promise.reject(), 0)
  const { port } = listener.address() as AddressInfo
  listener.close()
  return port
}

function post(route: string, authorization: string, body: string | URLSearchParams) {
  const request = { method: 'POST', headers: { authorization }, body: body as BodyInit }
  return fetch(`http://127.0.0.1:${port}/?r=${route}`, request)
}

async function signIn() {
  const account = { username: 'demo@example.com', password: '6c5ac7b4d3bd3311f033f971196cfa75' }
  const response = await post('apiv6/login', 'Basic any', new URLSearchParams(account))
  return (await response.json()) as { user: { id: number }; access_token: string }
}

test('what was answered is there after a restart, and a new beginning gives no id again', async () => {
  port = await findPort()
  await start()
  const { user, access_token } = await signIn()
  // The first show has the same number as the first user.
  const showId = user.id
  /** A device that never got the answer sends its new item again. */
  const sendItem = () => {
    const item = { id: 'scarf', api_id: null, episodic_id: showId, name: 'Silk scarf' }
    const question = {
      user_id: user.id,
      episodic_id: showId,
      last_sync_times: { ep_last_sync_times: [], ref_last_sync_times: [] },
      json: [{ class: 'EpisodicItems', data: [item] }],
      synced: true,
    }
    return post('apiv6/sync', `Bearer ${access_token}`, JSON.stringify(question))
  }
  const { save } = (await (await sendItem()).json()) as { save: object }
  expect(save).toEqual({ EpisodicItems: [{ id: 'scarf', api_id: expect.any(Number) }] })
  await kill()
  await start()
  expect(await (await sendItem()).json()).toMatchObject({ save })

  await kill()
  await start({ NEW: '1' })
  expect((await sendItem()).status).toBe(401)
  expect((await signIn()).user.id).toBeGreaterThan(user.id + 1000)
})
