import { SyncPerm } from '../src/entities/exchangedTypes'
import type { Row, Store, Thing } from './store'
import { referencesOf, typeOf } from './tables'

const pictures = typeOf('Pictures')

/** The other main photos of the same thing. What several departments photograph has one in each. */
function listRivals(store: Store, { type, row }: Thing): Thing[] {
  const { column } = referencesOf(type).find(({ column: name }) => !['picture_id', 'prod_id'].includes(name))!
  const departmentOf = (link: Row) => Number(store.follow(pictures, link.picture_id!)?.row.department)
  const department = departmentOf(row)
  const isShared = type.requiredPerm === SyncPerm.NA
  return store.list(type).filter(({ row: other, deleted }) => {
    if (other === row || deleted || !other.main_photo || other[column] !== row[column]) return false
    return !isShared || (department && departmentOf(other) === department)
  })
}

/** Two people may each choose a main photo between their syncs: the choice that arrives last counts. */
export function keepOneMainPhoto(store: Store, chosen: Thing, moment: number) {
  if (!chosen.row.main_photo) return
  // With these stamps, a former choice that comes once more after a lost reply is known as outdated.
  const { last_updated_time = null, last_updated_user = null } = chosen.row
  for (const other of listRivals(store, chosen)) {
    store.save(other, { main_photo: 0, last_updated_time, last_updated_user }, moment)
  }
}

/** The photo has come later than the choice, and with it the department: others may have chosen another one since. */
export function keepLastMainPhoto(store: Store, chosen: Thing, since: number, moment: number) {
  const later = listRivals(store, chosen).find(({ changed }) => changed > since)
  keepOneMainPhoto(store, (chosen.row.main_photo && later) || chosen, moment)
}
