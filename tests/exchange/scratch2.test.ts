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

const lastPhoto = async (device: Device) => (await device.read('SELECT * FROM pictures ORDER BY api_id DESC LIMIT 1'))[0]!

test('2 and 3', async () => {
  const server = start()
  const [a, b] = [await ready(server, 'a'), await ready(server, 'b')]
  const id = await a.takePhoto('first')
  // rows, not files
  a.client.replaceNetworkState({ isConnected: true, type: 'other' })
  a.client.store.dispatch(a.client.enablePhotoSyncWifi())
  expect(await a.sync()).toBe('Complete')
  expect((await a.read('SELECT * FROM pictures WHERE id = ?', [id]))[0]).toMatchObject({ dirty: null, upload: 1 })
  await b.sync()
  const photo = await lastPhoto(b)
  expect(photo).toMatchObject({ needs_upload: 1, downloaded: 0 })
  const apiId = photo.api_id as number
  expect([await b.look(apiId), await b.look(apiId, 800)]).toEqual([undefined, undefined])
  // 3: B changes the caption
  await b.change('pictures', photo.id!, { description: 'caption of B' })
  await b.sync()
  await a.sync()
  expect((await a.read('SELECT * FROM pictures WHERE id = ?', [id]))[0]).toMatchObject({ description: 'caption of B', upload: 1 })
  a.client.replaceNetworkState({ isConnected: true, type: 'wifi' })
  await a.sync()
  await b.sync()
  expect([await b.look(apiId), await b.look(apiId, 800)]).toEqual(['first', 'first'])
  expect(await lastPhoto(b)).toMatchObject({ needs_upload: 0, downloaded: 1, description: 'caption of B' })
  expect(server.state.store.rows('Pictures').at(-1)).toMatchObject({ description: 'caption of B', needs_upload: 0 })

  // A draws
  const picture = (await a.read('SELECT * FROM pictures WHERE id = ?', [id]))[0]!
  const { files, getFilePathNoWatermarking, testImage } = a.client
  for (const size of [400, 800, 'FULL'] as const)
    files.set(getFilePathNoWatermarking(picture.file_name as string, size), testImage({ width: 800, height: 600, format: 'JPEG', content: 'drawing' }))
  await new Promise((r) => setTimeout(r, 1100))
  await a.change('pictures', id, { upload: 1 })
  await a.sync()
  await b.sync()
  expect([await b.look(apiId), await b.look(apiId, 800)]).toEqual(['drawing', 'drawing'])
  expect([a.readDialog(), b.readDialog(), a.client.reports, b.client.reports]).toEqual([undefined, undefined, [], []])
}, 60000)

test('4', async () => {
  const server = start()
  const [a, b] = [await ready(server, 'a'), await ready(server, 'b')]
  for (const deleted of [false, true]) {
    const id = await a.add('episodic_props', { episodic_id: 1, name: 'Kite' })
    server.controls.answerNext({ route: 'apiv6/sync', cut: 'after' })
    expect(await a.sync()).toBe('Failed')
    expect(a.readDialog()).toMatch('Connection Error')
    if (deleted) await a.remove('EpisodicProps', id)
    else await a.change('episodic_props', id, { name: 'Red kite' })
    for (const device of [a, a, b]) expect(await device.sync()).toBe('Complete')
    for (const device of [a, b]) expect(await device.read(`SELECT name, dirty FROM episodic_props WHERE name LIKE '%kite'`)).toEqual([{ name: 'Red kite', dirty: null }])
    expect(server.state.store.rows('EpisodicProps').filter((row) => /kite/i.test(String(row.name)))).toHaveLength(1)
  }
})

test('5', async () => {
  const server = start()
  const [a, b] = [await ready(server, 'a'), await ready(server, 'b')]
  const note = { prod_id: 1, scene_id: 1 }
  const kept = await a.add('cm_scene_notes', { ...note, cm_note: 'first' })
  const gone = await a.add('cm_scene_notes', { ...note, cm_note: 'to be deleted' })
  const release = a.hold('apiv6/sync')
  const running = a.sync()
  await new Promise((r) => setTimeout(r, 5000))
  await a.change('cm_scene_notes', kept, { cm_note: 'second' })
  await a.remove('CmSceneNotes', gone, true)
  release()
  expect(await running).toBe('Complete')
  expect(await a.read('SELECT cm_note FROM cm_scene_notes WHERE id IN (?, ?)', [kept, gone])).toEqual([{ cm_note: 'second' }])
  await a.sync()
  await b.sync()
  for (const device of [a, b]) expect(await device.read(`SELECT cm_note, dirty FROM cm_scene_notes WHERE cm_note IN ('first', 'second', 'to be deleted')`)).toEqual([{ cm_note: 'second', dirty: null }])
}, 60000)

test('6', async () => {
  const server = start()
  const [a, b] = [await ready(server, 'a'), await ready(server, 'b')]
  const prop = await a.add('episodic_props', { episodic_id: 1, name: 'Kite' })
  const photo = await a.takePhoto('kite')
  await a.add('pr_episodic_prop_pictures', { episodic_id: 1, picture_id: photo, episodic_prop_id: prop, main_photo: 1 })
  const use = await a.add('prop_scenes', { prod_id: 1, scene_id: 1, episodic_prop_id: prop })
  const [charScene] = await a.read('SELECT * FROM char_scenes WHERE scene_id = 1')
  await a.add('prop_scene_char_scenes', { prod_id: 1, prop_scene_id: use, char_scene_id: String(charScene!.api_id) })
  for (const device of [a, b]) expect(await device.sync()).toBe('Complete')
  const sql = `SELECT p.name, s.scene_id, c.char_id, typeof(l.picture_id) t, pic.upload, pic.downloaded FROM episodic_props p
    JOIN pr_episodic_prop_pictures l ON l.episodic_prop_id = CAST(p.api_id AS TEXT) JOIN pictures pic ON l.picture_id = CAST(pic.api_id AS TEXT)
    JOIN prop_scenes s ON s.episodic_prop_id = CAST(p.api_id AS TEXT) JOIN prop_scene_char_scenes u ON u.prop_scene_id = CAST(s.api_id AS TEXT)
    JOIN char_scenes c ON u.char_scene_id = CAST(c.api_id AS TEXT) WHERE p.name = 'Kite'`
  for (const device of [a, b]) console.log(await device.read(sql))
})

test('7', async () => {
  const server = start()
  const a = await ready(server, 'a')
  const [item] = await a.read('SELECT * FROM episodic_items WHERE category_id = 1 AND status_id IS NOT NULL')
  const before = (await a.read('SELECT count(*) AS n FROM episodic_items'))[0]!.n
  await a.change('episodic_items', item!.id!, { name: 'edited' })
  server.controls.deleteRow({ class: 'CmStatuses', id: item!.status_id as number })
  server.controls.deleteRow({ class: 'CmCategories', id: 1 })
  expect(await a.sync()).toBe('Complete')
  expect((await a.read('SELECT count(*) AS n FROM episodic_items'))[0]!.n).toBe(before)
  expect(await a.read('SELECT * FROM episodic_items WHERE id = ?', [item!.id!])).toMatchObject([{ name: 'edited', category_id: null, status_id: null }])
  expect(await a.read('PRAGMA foreign_key_check')).toEqual([])
  expect(await a.read('SELECT * FROM cm_categories WHERE api_id = 1')).toEqual([])
})

test('8', async () => {
  const server = start()
  const a = await ready(server, 'a', 'hair@example.com')
  const item = await a.add('episodic_items', { episodic_id: 1, name: 'Silk' })
  const [change] = await a.read('SELECT * FROM changes')
  await a.change('changes', change!.id!, { description: 'mine' })
  expect(await a.sync()).toBe('Complete')
  console.log(a.readDialog())
  expect(await a.read('SELECT * FROM episodic_items WHERE id = ?', [item])).toEqual([])
  expect(await a.read('SELECT description, dirty FROM changes WHERE id = ?', [change!.id!])).toEqual([{ description: change!.description, dirty: null }])
})
