import type { Row } from '../../server/store'
import { referencesOf } from '../../server/tables'
import { TYPES } from '../../src/database/types'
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
]

/** Somebody changes something at the server. */
export function useOffice(world: World) {
  world.tell(`office: ${world.random.pickByWeight(ACTIONS)(world)}`)
}

function changeRow({ random, server }: World): string {
  const type = random.pick([...types, TYPES.find(({ className }) => className === 'Productions')!])
  const rows = server.state.store.rows(type.className)
  if (rows.length === 0) return 'nothing'
  const { id } = random.pick(rows)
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
  const { id } = server.controls.saveRow({ class: type.className, userId: OFFICE, row: { episodic_id: SHOW_ID, ...row } })
  return `adds ${type.className} ${id}`
}

function deleteRow({ random, server }: World): string {
  const type = random.pick(types)
  const rows = server.state.store.rows(type.className)
  if (rows.length === 0) return 'nothing'
  const { id } = random.pick(rows)
  server.controls.deleteRow({ class: type.className, id })
  return `deletes ${type.className} ${id}`
}

/** Somebody loses the show, or gets it back; or a department, or the whole show, can't be edited. */
function changeRights(world: World): string {
  const { random, server } = world
  const { id } = random.pick(USERS)
  const permission = server.state.store.rows('Permissions').find(({ user_id }) => user_id === id)
  if (!permission) return restoreRights(world)
  if (random.happens(0.3)) {
    server.controls.deleteRow({ class: 'Permissions', id: permission.id })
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
