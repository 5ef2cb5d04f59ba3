import { beforeEach, expect, test } from 'vitest'
import { Episodic } from '../../entities/shows'
import { EpisodicLastSync, PermsLastSync, RefLastSync } from '../../entities/syncRecords'
import { replaceSetting } from '../../platform/buildSettings'
import { deviceFacts } from '../../platform/device/deviceFacts'
import { files } from '../../platform/storage/fileSystem.node'
import { replaceNetwork } from '../../platform/network/httpFetch.node'
import { getPerms, sync } from './syncApi'

const time = '2030-01-01T10:00:00.000Z'
let request: Request

beforeEach(() => {
  replaceSetting('AUTH_URL', 'https://server.example/')
  Object.assign(deviceFacts, { appVersion: '4.2.0', system: 'iOS', systemVersion: '19.1', model: 'iPad14,3' })
  deviceFacts.getUniqueId = async () => 'device'
  replaceNetwork(async (sent) => {
    request = sent
    return new Response('{"load":[]}', { status: 201 })
  })
})

test('asks for what has changed since each type was last sent', async () => {
  const lastSyncs = [
    new PermsLastSync({ type_id: 39, last_sync_time: time }),
    new PermsLastSync({ type_id: 114, last_sync_time: null }),
  ]
  const response = await getPerms('token', 7, lastSyncs)
  expect(response.status).toBe(201)
  expect(request.url).toBe('https://server.example/?r=apiv6/perms')
  expect(Object.fromEntries(request.headers)).toMatchObject({
    accept: 'application/json',
    authorization: 'Bearer token',
    'content-type': 'application/json',
  })
  expect(await request.text()).toBe(
    `{"user_id":7,"last_sync_times":[{"type_id":39,"last_sync_time":"${time}"},{"type_id":114,"last_sync_time":0}],` +
      '"app_version":"4.2.0"}',
  )
})

test.each([
  [0, {}, '{}', 'false'],
  [1, [], '[]', 'true'],
])('a show with synced %i sends %j', async (synced, changeSet, json, isSynced) => {
  const episodic = new Episodic({ api_id: 3, synced })
  const lastSyncs = [new EpisodicLastSync({ type_id: 43, last_sync_time: time })]
  const response = await sync('token', 7, episodic, lastSyncs, [new RefLastSync({ type_id: 2 })], changeSet, () => {})
  expect(request.url).toBe('https://server.example/?r=apiv6/sync')
  expect(await request.text()).toBe(
    `{"user_id":7,"episodic_id":3,"last_sync_times":{"ep_last_sync_times":[{"type_id":43,"last_sync_time":"${time}"}],` +
      `"ref_last_sync_times":[{"type_id":2,"last_sync_time":0}]},"json":${json},"platform":"iOS","device":"iPad14,3",` +
      `"os_version":"19.1","app_version":"4.2.0","hash":"device","synced":${isSynced}}`,
  )
  expect(response.path).toMatch(/\.json$/)
  expect(files.has(response.path)).toBe(true)
  expect([response.status, await response.text()]).toEqual([201, '{"load":[]}'])
  await response.deleteFile()
  expect(files.size).toBe(0)
})
