import { expect, test } from 'vitest'
import { fillDemo } from '../../server/demo/demoShows'
import { LocalServer } from '../../server/localServer'
import { startDevice } from './device'

const start = (settings = {}) => new LocalServer({ fill: fillDemo, withControls: true, settings })

test('1', async () => {
  const server = start({ byTypeId: true })
  const t = Date.now()
  const a = await startDevice(server)
  console.log('start', Date.now() - t)
  await a.signIn()
  await a.open(1)
  console.log('open', Date.now() - t, a.state.episodicSync.status, a.state.episodics[1]!.synced)
  const rows = server.controls.rows()
  const { entitiesByTable } = a.client
  for (const [className, list] of Object.entries(rows)) {
    const { TYPES_BY_CLASS_NAME } = await import('../../src/database/types')
    const table = TYPES_BY_CLASS_NAME.get(className)!.tableName
    if (!entitiesByTable.has(table)) continue
    const local = await a.read(`SELECT count(*) AS n FROM ${table}`)
    const inShow = list.filter((row) => (!row.episodic_id || row.episodic_id === 1) && (!row.prod_id || (row.prod_id as number) <= 3) && (!row.user_id || row.user_id === 1))
    if (local[0]!.n !== inShow.length) console.log(className, local[0]!.n, inShow.length)
  }
  const s = a.client.search
  console.log(await s.searchCharacters('Zoë', [1, 2, 3]), (await s.searchChanges('Zoë', [1, 2, 3])).length, (await s.searchHaChanges('Zoë', [1,2,3])).length, (await s.searchMuChanges('Zoë', [1,2,3])).length, (await s.searchScenes('Harbour', [1,2,3])).length)
  console.log(a.readDialog(), a.client.reports)
  console.log(a.state.episodicSync, a.calls.length)
  const t2 = Date.now()
  const b = await startDevice(server, 'b')
  console.log('second', Date.now() - t2)
  await b.signIn()
  console.log(await b.read('SELECT count(*) FROM scenes'), Object.keys(b.state.episodics))
})
