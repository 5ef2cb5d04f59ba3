import { SyncPerm } from '../src/entities/exchangedTypes'
import type { Store, Thing } from './store'
import { referencesOf, typeOf } from './tables'

const pictures = typeOf('Pictures')

/**
 * Two people may each choose a main photo between their syncs: the choice that arrives last counts. What several departments
 * photograph has a main photo in each.
 */
export function keepOneMainPhoto(store: Store, chosen: Thing, moment: number) {
  const { type, row } = chosen
  if (!row.main_photo) return
  const { column } = referencesOf(type).find(({ column: name }) => !['picture_id', 'prod_id'].includes(name))!
  const departmentOf = ({ row: link }: Thing) => Number(store.follow(pictures, link.picture_id!)?.row.department)
  const department = departmentOf(chosen)
  const isShared = type.requiredPerm === SyncPerm.NA
  // With these stamps, a former choice that comes once more after a lost reply is known as outdated.
  const { last_updated_time = null, last_updated_user = null } = row
  for (const other of store.list(type)) {
    if (other === chosen || other.deleted || !other.row.main_photo || other.row[column] !== row[column]) continue
    if (isShared && (!department || departmentOf(other) !== department)) continue
    store.save(other, { main_photo: 0, last_updated_time, last_updated_user }, moment)
  }
}
