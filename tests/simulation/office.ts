import type { Row } from '../../server/store'
import { referencesOf } from '../../server/tables'
import { type SyncedType, TYPES } from '../../src/database/types'
import { grantRights, SHOW_ID, USERS } from './show'
import { chooseWords } from './words'
import type { World } from './world'

const OFFICE = 0
const types = TYPES.filter(({ perms, tableName }) => !perms && tableName !== 'users')

const ACTIONS: [weight: number, (world: World) => string][] = [
  [8, changeRow],
  [4, addRow],
  [4, deleteRow],
  [3, changeRights],
  [1, expireTokens],
  [1, changeOrder],
  [1, changeWatermark],
  [1, renamePhoto],
  [0.5, reportTheft],
]

/** Somebody changes something at the server. */
export function useOffice(world: World) {
  world.tell(`office: ${world.random.pickByWeight(ACTIONS)(world)}`)
}

function changeRow(world: World): string {
  const { random, server } = world
  const [type, id] = pickRow(world)
  server.controls.saveRow({ class: type.className, userId: OFFICE, row: { id, ...chooseWords(random, type) } })
  return `changes ${type.className} ${id}`
}

function addRow({ random, server }: World): string {
  const type = random.pick(types.filter(({ className }) => className !== 'Pictures'))
  const row: Partial<Row> = { ...chooseWords(random, type) }
  for (const { column, target, required } of referencesOf(type)) {
    const rows = server.state.store.rows(target.className)
    if (rows.length > 0) row[column] = random.pick(rows).id
    else if (required) return 'nothing'
  }
  const { id } = server.controls.saveRow({
    class: type.className,
    userId: OFFICE,
    row: { episodic_id: SHOW_ID, ...row },
  })
  return `adds ${type.className} ${id}`
}

function deleteRow(world: World): string {
  const [{ className }, id] = pickRow(world)
  world.server.controls.deleteRow({ class: className, id })
  return `deletes ${className} ${id}`
}

/** A type as likely as another, however many rows it has. */
function pickRow({ random, server }: World): [SyncedType, number] {
  const { store } = server.state
  const type = random.pick(types.filter(({ className }) => store.rows(className).length > 0))
  return [type, random.pick(store.rows(type.className)).id]
}

/** Somebody loses the show, or gets it back; or a department, or the whole show, can't be edited. */
function changeRights(world: World): string {
  const { random, server } = world
  const { id } = random.pick(USERS)
  const permissions = server.state.store.rows('Permissions')
  if (permissions.length < USERS.length) return restoreRights(world)
  if (random.happens(0.2)) {
    server.controls.deleteRow({ class: 'Permissions', id: permissions.find(({ user_id }) => user_id === id)!.id })
    return `user ${id} loses the show`
  }
  const className = random.pick(['CmPermissions', 'PrPermissions', 'SetPermissions'])
  const department = server.state.store.rows(className).find(({ user_id }) => user_id === id)!
  const row = { id: department.id, edit_data: department.edit_data ? 0 : 1 }
  server.controls.saveRow({ class: className, userId: OFFICE, row })
  return `${className} of user ${id}: edit_data ${row.edit_data}`
}

/** Everybody may see the show. */
export function restoreRights({ server }: World): string {
  const { clock, store } = server.state
  for (const { id } of USERS) {
    if (store.rows('Permissions').some(({ user_id }) => user_id === id)) continue
    grantRights(store, id, clock.tick())
  }
  return 'everybody may see the show'
}

function expireTokens({ random, server }: World): string {
  server.controls.expireTokens({ refresh: random.happens(0.3) })
  return 'the tokens expire'
}

function changeOrder({ random, server }: World): string {
  const byTypeId = random.happens(0.5)
  server.controls.set({ byTypeId })
  return byTypeId ? 'replies by type id' : 'replies by reference'
}

/** Photos that devices get from now on carry the user's name, or don't. */
function changeWatermark({ random, server }: World): string {
  const watermark = random.below(2)
  server.controls.saveRow({ class: 'Episodics', userId: OFFICE, row: { id: SHOW_ID, watermark } })
  return `watermark ${watermark}`
}

function renamePhoto({ random, server }: World): string {
  const photos = server.state.store.rows('Pictures')
  if (photos.length === 0) return 'nothing'
  const { id } = random.pick(photos)
  const file_name = `${random.uuid()}.jpg`
  server.controls.saveRow({ class: 'Pictures', userId: OFFICE, row: { id, file_name } })
  return `renames photo ${id}`
}

function reportTheft({ devices, random }: World): string {
  const device = random.pick(devices)
  device.isStolen = true
  return `${device.name} is stolen`
}
