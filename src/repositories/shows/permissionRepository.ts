import type { DepartmentAbbrev } from '../../entities/departments/departmentList'
import { Permission } from '../../entities/shows'
import {
  CmPermission,
  HaPermission,
  MuPermission,
  PrPermission,
  SetPermission,
} from '../../entities/departments/permissions'
import { type EntityManager, sqlBatch } from '../../database'

/** A user's rights in a show, with those in each department; null where the user has none. */
export type DepartmentPermissions = Permission & {
  CM: CmPermission | null
  HA: HaPermission | null
  MU: MuPermission | null
  SET: SetPermission | null
  PR: PrPermission | null
}

export class PermissionRepository {
  constructor(readonly manager: EntityManager) {}

  async getDepartmentPermissions(episodicId: number, userId: number): Promise<DepartmentPermissions | null> {
    const { db } = this.manager
    const newest = await db
      .selectFrom('permissions')
      .selectAll()
      .where('episodic_id', '=', episodicId)
      .where('user_id', '=', userId)
      .orderBy('last_updated_time', 'desc')
      .limit(1)
      .executeTakeFirst()
    if (!newest) return null

    const [[cm], [ha], [mu], [set], [pr]] = await sqlBatch(this.manager, [
      db.selectFrom('cm_permissions').selectAll().where('perm_id', '=', newest.api_id),
      db.selectFrom('ha_permissions').selectAll().where('perm_id', '=', newest.api_id),
      db.selectFrom('mu_permissions').selectAll().where('perm_id', '=', newest.api_id),
      db.selectFrom('set_permissions').selectAll().where('perm_id', '=', newest.api_id),
      db.selectFrom('pr_permissions').selectAll().where('perm_id', '=', newest.api_id),
    ])
    return Object.assign(new Permission(newest), {
      CM: cm ? new CmPermission(cm) : null,
      HA: ha ? new HaPermission(ha) : null,
      MU: mu ? new MuPermission(mu) : null,
      SET: set ? new SetPermission(set) : null,
      PR: pr ? new PrPermission(pr) : null,
    } satisfies Record<DepartmentAbbrev, unknown>)
  }
}
