import { expect, test } from 'vitest'
import { type Device, startDevice } from './device'

interface ClassRows {
  class: string
  data: Record<string, unknown>[]
}
interface Reply {
  load?: ClassRows[]
  results?: ClassRows[]
}
type Case = [spoil: (reply: Reply) => object, reason: RegExp]

/** Changes each class of a reply, to something that the device can't read for the given reason. */
const each = (change: (entry: ClassRows) => object, reason: RegExp): Case => [
  ({ load, results }) => ({ load: load?.map(change), results: results?.map(change) }),
  reason,
]
const eachRow = (change: (row: ClassRows['data'][0]) => object, reason: RegExp) =>
  each((entry) => ({ ...entry, data: entry.data.map(change) }), reason)

/** Returns the row with column names such as "sceneId" in place of "scene_id". */
const withCapitals = (row: object) =>
  Object.fromEntries(
    Object.entries(row).map(([name, value]) => [name.replace(/_(\w)/g, (_, letter) => letter.toUpperCase()), value]),
  )

const MALFORMED = [
  each(({ data }) => ({ data }), /"class"/),
  each((entry) => ({ class: entry.class }), /"data".*"[A-Z]\w+"/),
  each((entry) => ({ ...entry, data: { 7: entry.data[0] } }), /"data".*"[A-Z]\w+"/),
  each((entry) => ({ ...entry, class: entry.class.toLowerCase() }), /"[a-z]+".*"[A-Z]\w+"/),
  each((entry) => ({ ...entry, class: entry.class.replace(/s$/, '') }), /"\w+".*"\w+"/),
  eachRow(({ id, ...row }) => ({ ...row, api_id: id }), /"[A-Z]\w+".*"id"/),
  // A row as a device sends it: `id` is its local id.
  eachRow(({ id, ...row }) => ({ ...row, id: 'b3f0-41', api_id: id }), /"[A-Z]\w+".*"id"/),
  eachRow(withCapitals, /"[a-z]+[A-Z]\w+".*"[A-Z]\w+".*"\w+_\w+"/),
  [() => ({ time: undefined }), /"time"/],
  [() => ({ time: 'now' }), /"time"/],
] satisfies Case[]

/** These are only wrong in a reply to `apiv6/sync`. */
const MALFORMED_LOADS = [
  each((entry) => ({ data: entry.data, class: entry.class }), /"class"/),
  [({ load }) => ({ load: { ...load } }), /"load"/],
  [() => ({ save: undefined }), /"save"/],
] satisfies Case[]

const MISSING_ROWS = [
  eachRow(({ scene_id: _, ...row }) => row, /"[A-Z]\w+".*"scene_id"/),
  [() => ({ load: [] }), /no rows/],
  [() => ({ load: undefined }), /no rows/],
] satisfies Case[]

/**
 * Returns the reply without null, but with an unknown class, with a row that can't be stored and rows without an id, and
 * with each class a second time, empty. Some servers send such replies, so the device has to accept them.
 */
function makeUntidy(reply: Reply): Reply {
  const load = reply.load!.map((entry) => {
    const rows = entry.data.map((row) => Object.fromEntries(Object.entries(row).filter(([, value]) => value !== null)))
    const { id: _, ...withoutId } = rows[0]!
    const incomplete = entry.class === 'Vendors' ? [{ id: 1_000_000, name: 'Without a show' }] : []
    return { ...entry, data: [...rows, withoutId, ...incomplete] }
  })
  const newer = { class: 'Weather', data: [{ sky: 'grey' }] }
  return { ...reply, load: [newer, ...load, ...load.map((entry) => ({ ...entry, data: [] }))] }
}

/** Checks that the device refuses the spoiled reply, tells the user, and reports the reason. */
async function expectRefusal({ client, server }: Device, sync: () => Promise<string>, [spoil, reason]: Case) {
  client.reports.length = 0
  client.replaceNetwork(async (request) => {
    const reply = (await (await server.handle(request)).json()) as Reply
    return Response.json({ ...reply, ...spoil(reply) })
  })
  const dialog = await sync()
  client.replaceNetwork(server.handle)
  const errors = client.reports.map(({ problem }) => String((problem as { error: unknown }).error))
  const refusal = { dialog: expect.stringMatching(/^Syncing Error/), errors: [expect.stringMatching(reason)] }
  expect([String(spoil), { dialog, errors }]).toEqual([String(spoil), refusal])
}

test('a reply that the device can’t read is refused as a whole, and the next good one brings everything', async () => {
  const device = await startDevice()
  const { client, dispatch, server } = device
  async function syncPerms() {
    await dispatch(client.syncPerms())
    const { title } = device.state.rootModal
    dispatch(client.closeRootModal())
    return title ?? ''
  }
  await dispatch(client.signInWithPassword('demo@example.com', 'demo'))
  for (const malformed of MALFORMED) await expectRefusal(device, syncPerms, malformed)
  expect(await device.read('SELECT * FROM episodics')).toEqual([])
  expect(await syncPerms()).toBe('')

  await dispatch(client.selectEpisodic(1))
  const sync = () => device.sync()
  const readVendors = () => device.read('SELECT api_id, name FROM vendors ORDER BY api_id')
  for (const malformed of [...MALFORMED, ...MALFORMED_LOADS, ...MISSING_ROWS])
    await expectRefusal(device, sync, malformed)
  expect(await readVendors()).toEqual([])
  client.replaceNetwork(async (request) => {
    const reply = await (await server.handle(request)).json()
    return Response.json(request.url.endsWith('sync') ? makeUntidy(reply) : reply)
  })
  expect(await sync()).toBe('')
  client.replaceNetwork(server.handle)
  const vendors = server.state.store.rows('Vendors').filter(({ episodic_id }) => episodic_id === 1)
  expect(await readVendors()).toEqual(vendors.map(({ id, name }) => ({ api_id: id, name })))
  const [first, second] = await readVendors()

  server.controls.deleteRow({ class: 'Vendors', id: Number(first!.api_id) })
  server.controls.saveRow({ class: 'Vendors', userId: 2, row: { id: Number(second!.api_id), name: 'Kite & Co' } })
  const withoutThing = eachRow(({ thing_id: _, ...row }) => row, /"Deleted".*"thing_id"/)
  for (const malformed of [...MALFORMED, ...MALFORMED_LOADS, withoutThing]) {
    await expectRefusal(device, sync, malformed)
  }
  expect(await sync()).toBe('')
  expect((await readVendors())[0]).toEqual({ ...second, name: 'Kite & Co' })
})
