import { expect, test } from 'vitest'
import { fillDemo } from '../../server/demo/demoShows'
import { LocalServer } from '../../server/localServer'
import { Device, startDevice } from './device'

const start = (settings = {}) => new LocalServer({ fill: fillDemo, withControls: true, settings })

async function ready(server: LocalServer, name: string, email?: string): Promise<Device> {
  const device = await startDevice(server, name)
  await device.signIn(email)
  await device.open(1)
  expect(device.readDialog()).toBeUndefined()
  return device
}

test('9', async () => {
  const server = start()
  const a = await ready(server, 'a')
  const { store, downloadPicture, pictures, logout } = a.client
  server.controls.set({ tokenLife: 50_000 })
  await store.dispatch(logout())
  await a.signIn()
  await a.client.store.dispatch(a.client.selectEpisodic(1))
  server.controls.set({ tokenLife: 3_600_000 })
  console.log(a.state.tokens)
  a.calls.length = 0
  const photos = await Promise.all(Array.from({ length: 10 }, (_, i) => pictures.getPictureByApiId(i + 1)))
  await Promise.all([a.sync(), ...photos.map((p) => store.dispatch(downloadPicture(p!, 400, false, 1)))])
  console.log(a.calls)
  expect(a.calls.filter((route) => route === 'apiv6/login')).toHaveLength(1)

  server.controls.set({ tokenLife: 50_000 })
  await store.dispatch(logout())
  await a.signIn()
  await a.client.store.dispatch(a.client.selectEpisodic(1))
  server.controls.answerNext({ route: 'apiv6/login', status: 401, text: 'no', times: 3 })
  for (let i = 0; i < 3; i++) console.log(await a.sync(), a.readDialog())
  console.log(a.client.reports)
})

test('10', async () => {
  const server = start()
  const a = await ready(server, 'a')
  const answers = [[403, 'x'], [500, 'Error: Previous Sync Ongoing'], [500, 'x'], [201, 'x']] as const
  for (const [status, text] of answers) {
    server.controls.answerNext({ route: 'apiv6/sync', status, text })
    console.log(status, await a.sync(), a.readDialog())
  }
  server.controls.answerNext({ route: 'apiv6/sync', cut: 'before' })
  console.log(await a.sync(), a.readDialog())
  console.log([...a.client.files.keys()].filter((p) => !p.startsWith('/documents/pictures')))
  for (let i = 0; i < 2; i++) {
    server.controls.answerNext({ route: 'apiv6/sync', status: 442, text: 'x' })
    console.log(await a.sync(), a.readDialog(), a.state.user, [...a.client.files.keys()])
    console.log(await a.read('SELECT count(*) AS n FROM scenes'))
    await a.signIn()
    await a.open(1)
    const id = await a.takePhoto('new')
    console.log(await a.sync(), a.readDialog(), await a.read('SELECT upload, api_id FROM pictures WHERE id = ?', [id]))
  }
  console.log(a.client.reports)
})

test('11', async () => {
  const server = start()
  const a = await ready(server, 'a')
  const { store, logout } = a.client
  const note = await a.add('cm_scene_notes', { prod_id: 1, scene_id: 1, cm_note: 'of the first user' })
  const photo = await a.takePhoto('of the first user')
  const release = a.hold('apiv6/sync')
  const running = a.sync()
  await new Promise((r) => setTimeout(r, 200))
  await store.dispatch(logout())
  const requests = server.controls.requests()
  const before = requests.length
  await a.signIn('hair@example.com')
  await a.client.store.dispatch(a.client.selectEpisodic(1))
  release()
  await running
  console.log(a.state.episodicSync.status)
  await a.add('ha_scene_notes', { prod_id: 1, scene_id: 1, h_note: 'of the second user' })
  console.log(await a.sync(), a.readDialog())
  for (const { url, body } of requests.slice(before)) if (/sync|perms|save/.test(url)) console.log(url, body.slice(0, 60), body.includes('first user'), body.includes('second user'))
  console.log(await a.read('SELECT upload, upload_attempts, dirty FROM pictures WHERE id = ?', [photo]), await a.read('SELECT dirty FROM cm_scene_notes WHERE id = ?', [note]))
  await store.dispatch(logout())
  await a.signIn()
  await a.client.store.dispatch(a.client.selectEpisodic(1))
  console.log(await a.sync(), a.readDialog())
  console.log(await a.read('SELECT upload, upload_attempts, dirty FROM pictures WHERE id = ?', [photo]), await a.read('SELECT dirty, cm_note FROM cm_scene_notes WHERE id = ?', [note]))
  console.log(a.client.reports, server.state.store.rows('CmSceneNotes').filter((r) => /first/.test(String(r.cm_note))).length)
})

test('11b wipe after log-out', async () => {
  const server = start()
  const a = await ready(server, 'a')
  server.controls.answerNext({ route: 'apiv6/sync', status: 442 })
  const release = a.hold('apiv6/sync')
  const running = a.sync()
  await a.client.store.dispatch(a.client.logout())
  await a.signIn('hair@example.com')
  release()
  await running
  console.log(a.state.user, await a.read('SELECT * FROM users'), a.readDialog())
})

test('13', async () => {
  const server = start()
  const a = await ready(server, 'a')
  const counts: number[] = []
  let last = -1
  a.client.store.subscribe(() => {
    const n = a.state.episodicSync.picturesToUpload
    if (n !== last) counts.push((last = n))
  })
  for (const c of ['one', 'two', 'three']) await a.takePhoto(c)
  const { handle } = server
  let n = 0
  const fail = (which: (n: number) => boolean) => a.client.replaceNetwork((request) => request.url.includes('savePicture') && which(++n) ? Promise.resolve(new Response('', { status: 500 })) : handle(request))
  fail((n) => n === 2)
  console.log(await a.sync(), a.readDialog(), counts, await a.read('SELECT upload, upload_attempts FROM pictures WHERE api_id > 72'))
  fail(() => true)
  for (let i = 0; i < 7; i++) console.log(await a.sync(true), a.readDialog(), a.state.episodicSync.autoSyncFailureCount)
  console.log(a.client.reports.length)
})
