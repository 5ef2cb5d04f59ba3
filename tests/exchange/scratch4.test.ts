import { expect, test } from 'vitest'
import { fillDemo, fillSeason } from '../../server/demo/demoShows'
import { LocalServer } from '../../server/localServer'
import { TYPES_BY_CLASS_NAME } from '../../src/database/types'
import { Device, startDevice } from './device'

const start = (settings = {}) => new LocalServer({ fill: fillDemo, withControls: true, settings })

test('11b wipe after log-out', async () => {
  const server = start()
  const a = await startDevice(server)
  await a.signIn()
  await a.open(1)
  server.controls.answerNext({ route: 'apiv6/sync', status: 442 })
  const release = a.hold('apiv6/sync')
  a.calls.length = 0
  const running = a.sync()
  while (!a.calls.includes('apiv6/sync')) await new Promise((r) => setTimeout(r, 5))
  await a.client.store.dispatch(a.client.logout())
  await a.signIn('hair@example.com')
  release()
  await running
  console.log(a.state.user.id, await a.read('SELECT * FROM users'), a.readDialog(), a.client.reports)
  await a.client.store.dispatch(a.client.syncPerms())
  console.log(a.state.permsSync, a.readDialog(), a.client.reports.map(r => r.problem))
})

test('14', async () => {
  const server = start()
  const a = await startDevice(server)
  await a.signIn()
  await a.open(1)
  const s = a.client.search
  for (const text of ['coat (', "O'Brien", 'Jean-Luc', '%', '   ']) {
    const [c, sc, i, ch] = [await s.searchCharacters(text, [1, 2, 3]), await s.searchScenes(text, [1, 2, 3]), await s.searchInventory(text, 1, ['CM', 'PR', 'SET']), await s.searchChanges(text, [1, 2, 3])]
    console.log(text, c.map((x: any) => `${x.char_first_name} ${x.char_last_name}`), sc.length, i.map((x) => x.name), ch.length)
  }
})

test('12', async () => {
  const server = new LocalServer({ fill: fillSeason })
  const notes = ['naïve café – Łódź 🎬🧥', 'Ärger "mit" \\ Backslash\n und Zeilen {[}] 👩‍🎤', 'プロップ 小道具 🪔']
  server.state.store.rows('Pictures').forEach((row, i) => (row.description = notes[i % 3]! + ' '.repeat(0) + notes[(i + 1) % 3]!.repeat(4)))
  const a = await startDevice(server)
  let size = 0
  a.client.replaceNetwork(async (request) => {
    const response = await server.handle(request)
    if (!request.url.includes('apiv6/sync')) return request.url.includes('picture') ? new Response('', { status: 404 }) : response
    const { load, ...rest } = (await response.json()) as any
    const split = load.flatMap((entry: any) => entry.class !== 'Pictures' ? entry : [0, 1, 2].map((part) => ({ class: entry.class, data: entry.data.filter((_: any, i: number) => i % 3 === part) })))
    const bytes = new TextEncoder().encode(JSON.stringify({ load: split, ...rest }))
    size = bytes.length
    return new Response(bytes, { headers: { 'content-length': String(size) } })
  })
  await a.signIn()
  const progress = new Set<number>()
  a.client.store.subscribe(() => { if (a.state.episodicSync.status === 0) progress.add(a.state.episodicSync.progress) })
  a.client.store.subscribe(() => { if (a.state.episodicSync.status === 6 && !a.state.episodicSync.cancelSyncPictures) a.client.store.dispatch({ type: '[Sync] Set Cancel Sync Pictures', payload: true }) })
  const t = Date.now()
  await a.client.store.dispatch(a.client.selectEpisodic(1))
  console.log(await a.sync(), a.readDialog(), size, Date.now() - t, progress.size, Math.max(...progress))
  let wrong = 0
  for (const [className, type] of TYPES_BY_CLASS_NAME) {
    const table = type.tableName
    if (!a.client.entitiesByTable.has(table) || ['users', 'deleted'].includes(table) || type.perms) continue
    const prods = new Set(server.state.store.rows('Productions').filter((p) => p.episodic_id === 1).map((p) => p.id))
    const here = new Map((await a.read(`SELECT * FROM ${table}`)).map((r) => [r.api_id, r]))
    const there = server.state.store.rows(className).filter((row) => (row.episodic_id ? row.episodic_id === 1 : row.prod_id ? prods.has(row.prod_id as number) : true))
    if (here.size !== there.length) console.log(className, here.size, there.length)
    for (const row of there) for (const [k, v] of Object.entries(row)) if (k !== 'id' && String(here.get(row.id)?.[k]) !== String(v) && wrong++ < 5) console.log(className, row.id, k, v, here.get(row.id)?.[k])
  }
  expect(wrong).toBe(0)
}, 200000)
