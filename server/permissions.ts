import { SyncPerm, type SyncedType } from '../src/entities/exchangedTypes'
import type { Row, Store, Value } from './store'
import { typeOf } from './tables'

const DEPARTMENT_CLASSES: Record<SyncPerm, string> = {
  [SyncPerm.CM]: 'CmPermissions',
  [SyncPerm.HA]: 'HaPermissions',
  [SyncPerm.MU]: 'MuPermissions',
  [SyncPerm.PR]: 'PrPermissions',
  [SyncPerm.SET]: 'SetPermissions',
  [SyncPerm.NA]: 'Permissions',
}

/** Their rows concern one user each. */
export const PERMISSION_TYPES = [...Object.values(DEPARTMENT_CLASSES), 'ProdPermissions'].map(typeOf)

/** Rights are missing for a show, for one of its productions, or in the department of a class. */
export type PermissionErrorType = 1 | 2 | 3

/** What a user may see and edit. */
export class Rights {
  private readonly shows: Set<Value>
  private readonly productions: Set<Value>
  /** by department, the shows whose data the user may edit */
  private readonly editable: Map<SyncPerm, Set<Value>>

  constructor(
    private readonly store: Store,
    userId: number,
  ) {
    const own = (className: string): Row[] => store.rows(className).filter((row) => row.user_id === userId)
    const readOnly = new Set<Value>(store.rows('Episodics').flatMap((show) => (show.read_only ? show.id : [])))
    this.shows = new Set(own('Permissions').map((row) => row.episodic_id!))
    this.productions = new Set(own('ProdPermissions').map((row) => row.prod_id!))
    this.editable = new Map(
      Object.entries(DEPARTMENT_CLASSES).map(([department, className]) => {
        const rights = own(className).filter((row) => className === 'Permissions' || row.edit_data)
        const shows = rights.map((row) => row.episodic_id!).filter((id) => !readOnly.has(id))
        return [Number(department), new Set(shows)]
      }),
    )
  }

  maySee(showId: Value): boolean {
    return this.shows.has(showId)
  }

  /** What keeps the user from adding, changing or deleting the row. */
  findError(type: SyncedType, row: Readonly<Record<string, Value>>): PermissionErrorType | null {
    const showId = this.store.findShow(type, row)
    if (!this.shows.has(showId)) return 1
    if (row.prod_id && !this.productions.has(row.prod_id)) return 2
    return this.editable.get(type.requiredPerm)!.has(showId) ? null : 3
  }
}

export interface Refusal {
  readonly type: SyncedType
  readonly row: Readonly<Record<string, Value>>
  readonly error: PermissionErrorType
}

/** What the user is told. There is one dialog, so the first refusal gives the reason. */
export function describeRefusals(store: Store, refusals: readonly Refusal[], showId: number) {
  const [first] = refusals
  if (!first) return undefined
  const refusedShow = store.findShow(first.type, first.row)
  return {
    type: first.error,
    current: refusedShow === showId,
    seriesTitle: store.get(typeOf('Episodics'), refusedShow)?.row.series_title,
    prodName: store.get(typeOf('Productions'), first.row.prod_id ?? null)?.row.prod_name,
    classes: [...new Set(refusals.map(({ type }) => type.className))],
  }
}
