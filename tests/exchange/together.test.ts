import { expect, test } from 'vitest'
import { type Device, startDevices } from './device'

// Two people work on the same things, each without knowing of the other's last changes.

/** What each of the two changes in a record, by table. */
const CHANGES = {
  scenes: [{ description: 'Rain' }, { script_day: '4' }],
  episodic_characters: [{ description: 'Limps' }, { approx_age: '35' }],
  episodic_actors: [{ allergies: 'Nuts' }, { ring_size: '7' }],
  episodic_items: [{ color: 'Red' }, { size: 'M' }],
  episodic_props: [{ color: 'Red' }, { quantity: 3 }],
  set_pieces: [{ color: 'Red' }, { disposition_notes: 'Returned' }],
  ha_changes: [{ tools: 'Comb' }, { h_note: 'Wet' }],
  vendors: [{ email: 'ida@example.com' }, { notes: 'Closed on Monday' }],
}

test('of records in which two people have changed different fields both changes stay', async () => {
  const devices = await startDevices()
  const [one, other] = devices
  for (const [table, [mine, theirs]] of Object.entries(CHANGES)) {
    await one.save(table, { id: 2, ...mine })
    await other.save(table, { id: 2, ...theirs })
  }
  for (const device of [one, other, one]) expect(await device.sync()).toBe('')
  for (const device of devices) {
    for (const [table, [mine, theirs]] of Object.entries(CHANGES)) {
      const [row] = await device.read(`SELECT * FROM ${table} WHERE api_id = 2`)
      expect([table, row]).toEqual([table, expect.objectContaining({ ...mine, ...theirs, dirty: null })])
    }
  }
})

type Kind = 'scene' | 'character' | 'actor' | 'set'

/** The notes of the props department, or of set decoration, on a thing that has none yet. */
function notesOn(kind: Kind, server: Device['server']) {
  const { saveRow } = server.controls
  const add = (name: string, row: object) => saveRow({ class: name, userId: 2, row }).id
  const id = {
    scene: () => add('Scenes', { prod_id: 1, name: '99' }),
    character: () => add('EpisodicCharacters', { episodic_id: 1, first_name: 'Ann' }),
    actor: () => add('EpisodicActors', { episodic_id: 1, first_name: 'Ann' }),
    set: () => add('Sets', { episodic_id: 1, name: 'Pier' }),
  }[kind]()
  if (kind === 'set') add('SetProds', { episodic_id: 1, set_id: id, prod_id: 1 })
  const show = kind === 'scene' ? { prod_id: 1 } : { episodic_id: 1 }
  return {
    async read({ client }: Device) {
      if (kind === 'set') return (await client.getSetNotesBySetIdAndProdIds(id, [1]))[0]!.note ?? ''
      return client.textOfNote('PR', (await client.getNewestNotes(kind, id, ['PR'])).PR) ?? ''
    },
    write({ client, state }: Device, text: string, former: string) {
      const userId = state.user.id!
      if (kind === 'set') return client.saveSetNoteNote(userId, { set_id: id, prod_id: 1 }, text, 1, former)
      return client.startTransaction((manager) =>
        new client.NoteRepository(manager).save(kind, 'PR', id, { ...show, pr_note: text }, userId, former),
      )
    },
  }
}

test.each<[Kind, string]>([
  ['scene', 'Hat'],
  ['scene', 'Boots'],
  ['character', 'Hat'],
  ['actor', 'Boots'],
  ['set', 'Hat'],
])('a note on a %s that two people have begun goes on as one, when %s is sent first', async (kind, first) => {
  const devices = await startDevices()
  const [ana, ben] = devices
  const { read, write } = notesOn(kind, ana.server)
  const change = async (device: Device, edit: (text: string) => string) => {
    const former = await read(device)
    await write(device, edit(former), former)
  }
  const syncAll = async (order = devices) => {
    for (const device of [...order, ...order]) await device.sync()
    expect(await read(ben)).toBe(await read(ana))
    return (await read(ana)).split('\n')
  }
  await syncAll()
  await change(ana, () => 'Hat')
  await change(ben, () => 'Boots')
  const [top, bottom] = first === 'Hat' ? ['Hat', 'Boots'] : ['Boots', 'Hat']
  expect(await syncAll(first === 'Hat' ? [ana, ben] : [ben, ana])).toEqual([top, bottom])

  await change(ana, (text) => text.replace('Hat', 'Hat\nGloves'))
  expect(await syncAll()).toContain('Gloves')
  await change(ben, (text) => text.replace('Gloves', 'Mittens'))
  expect(await syncAll()).not.toContain('Gloves')
  await change(ben, (text) => text.replace('Mittens\n', '').replace('\nMittens', ''))
  expect(await syncAll()).toEqual([top, bottom])
  await change(ben, (text) => `${text}\nScarf`)
  await syncAll()
  await change(ana, (text) => `${text}\nCoat`)
  expect(await syncAll()).toEqual([top, bottom, 'Scarf', 'Coat'])
})

test('who sends while a colleague’s first note is on its way gets it too, and both read the same', async () => {
  const devices = await startDevices()
  const [one, other] = devices
  const { read, write } = notesOn('scene', one.server)
  for (const device of devices) await device.sync()
  await write(one, 'Hat', '')
  await write(other, 'Boots', '')
  one.duringNextSync(async () => void (await other.sync()), { withNews: true })
  for (const device of [one, other, one]) await device.sync()
  for (const device of devices) expect(await read(device)).toBe('Boots\nHat')
  await write(one, 'Hat', 'Boots\nHat')
  for (const device of [one, other, one]) await device.sync()
  for (const device of devices) expect(await read(device)).toBe('Hat')
})

test('a prop and a look that two people have brought into one scene are there once, with the notes of both', async () => {
  const devices = await startDevices()
  const [one, other] = devices
  const scene_id = one.server.controls.saveRow({ class: 'Scenes', userId: 2, row: { prod_id: 1, name: '99' } }).id
  for (const device of devices) await device.sync()
  const uses = {
    prop_scenes: ['episodic_prop_id', 'description'],
    ha_change_scenes: ['change_id', 'h_description'],
  } as const
  for (const [table, [thing, notes]] of Object.entries(uses)) {
    for (const [index, device] of devices.entries()) {
      await device.save(table, { prod_id: 1, scene_id, [thing]: '2', [notes]: ['Wet', 'Torn'][index] })
    }
  }
  for (const device of [one, other, one]) await device.sync()
  for (const device of devices) {
    for (const [table, [, notes]] of Object.entries(uses)) {
      const rows = await device.read(`SELECT ${notes} AS notes FROM ${table} WHERE scene_id = ${scene_id}`)
      expect([table, rows]).toEqual([table, [{ notes: 'Wet\nTorn' }]])
    }
  }
})
