import { expect, test } from 'vitest'
import { downloadAgain } from '../../src/migrations/columnChanges'
import { type Device, startDevices } from './device'

const TABLE = 'episodic_items'
const NEW = { disposition_notes: 'varchar(255)', hero: 'int NOT NULL DEFAULT 0' }

/** Turns the device's application into a former version, without the new columns. Returns a function that updates it. */
async function makeOld(device: Device) {
  const columns = device.client.entitiesByTable.get(TABLE)!.columns as Record<string, unknown>
  const present = { ...columns }
  for (const name of Object.keys(NEW)) {
    delete columns[name]
    await device.write(`ALTER TABLE ${TABLE} DROP COLUMN ${name}`)
  }
  return async () => {
    for (const [name, type] of Object.entries(NEW))
      await device.write(`ALTER TABLE ${TABLE} ADD COLUMN ${name} ${type}`)
    await device.write(downloadAgain(TABLE))
    Object.assign(columns, present)
  }
}

test('what somebody enters in a new column stays when a device that gets the column later changes the same things', async () => {
  const [one, late] = await startDevices()
  const update = await makeOld(late)
  const [received, receivedAndEdited, edited] = [1, 2, 3]
  const enter = (id: number) => one.save(TABLE, { id, disposition_notes: 'Return to Ana', hero: 1 })
  const edit = (id: number) => late.save(TABLE, { id, color: 'Teal' })

  await enter(received)
  await enter(receivedAndEdited)
  await one.sync()
  await late.sync()
  await enter(edited)
  await one.sync()
  await edit(receivedAndEdited)
  await edit(edited)
  await update()
  await edit(received)

  await late.sync()
  await one.sync()
  const thing = { disposition_notes: 'Return to Ana', hero: 1, color: 'Teal' }
  for (const device of [one, late]) {
    const things = await device.read(`SELECT disposition_notes, hero, color FROM ${TABLE} WHERE api_id IN (1, 2, 3)`)
    expect(things).toEqual([thing, thing, thing])
  }
})
