import type { Row } from '../../server/store'
import { referencesOf } from '../../server/tables'
import { SyncBy, type SyncedType, TYPES } from '../../src/entities/exchangedTypes'
import { TYPED_NOTES } from './firstNotes'
import { grantRights, USERS } from './show'
import { chooseWords } from './words'
import type { World } from './world'

const OFFICE = 0
const types = TYPES.filter(({ perms, tableName }) => !perms && !['users', ...TYPED_NOTES].includes(tableName))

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

function addRow({ random, server, showIds }: World): string {
  const { store } = server.state
  const type = random.pick(types.filter(({ className }) => className !== 'Pictures'))
  // The addresses of people and the common lists come with every show.
  const isShared = type.className === 'ContactAddresses' || type.syncBy === SyncBy.Ref
  const episodic_id = isShared ? 0 : random.pick(showIds)
  const row: Partial<Row> = { ...chooseWords(random, type), ...(episodic_id && { episodic_id }) }
  for (const { column, target, required } of referencesOf(type)) {
    const rows = store
      .rows(target.className)
      .filter((other) => [0, episodic_id].includes(store.findShow(target, other)))
    if (rows.length > 0) row[column] = random.pick(rows).id
    else if (required) return 'nothing'
  }
  const { id } = server.controls.saveRow({ class: type.className, userId: OFFICE, row })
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
  const { random, server, showIds } = world
  const { id } = random.pick(USERS)
  const showId = random.pick(showIds)
  const ofShow = (className: string) =>
    server.state.store.rows(className).filter(({ episodic_id }) => episodic_id === showId)
  const permissions = ofShow('Permissions')
  if (permissions.length < USERS.length) return restoreRights(world)
  if (random.happens(0.2)) {
    server.controls.deleteRow({ class: 'Permissions', id: permissions.find(({ user_id }) => user_id === id)!.id })
    return `user ${id} loses show ${showId}`
  }
  const className = random.pick(['CmPermissions', 'PrPermissions', 'SetPermissions'])
  const department = ofShow(className).find(({ user_id }) => user_id === id)!
  const row = { id: department.id, edit_data: department.edit_data ? 0 : 1 }
  server.controls.saveRow({ class: className, userId: OFFICE, row })
  return `${className} of user ${id} in show ${showId}: edit_data ${row.edit_data}`
}

/** Everybody may see all shows. */
export function restoreRights({ server, showIds }: World): string {
  const { clock, store } = server.state
  const permissions = store.rows('Permissions')
  for (const { id } of USERS) {
    for (const showId of showIds) {
      if (permissions.some(({ user_id, episodic_id }) => user_id === id && episodic_id === showId)) continue
      grantRights(store, id, showId, clock.tick())
    }
  }
  return 'everybody may see all shows'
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
function changeWatermark({ random, server, showIds }: World): string {
  const row = { id: random.pick(showIds), watermark: random.below(2) }
  server.controls.saveRow({ class: 'Episodics', userId: OFFICE, row })
  return `watermark ${row.watermark} in show ${row.id}`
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
