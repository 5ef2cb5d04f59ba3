import { type DepartmentAbbrev, DEPARTMENTS, DEPARTMENTS_BY_ID } from '../src/entities/departments/departmentList'
import {
  ACTOR_DEPARTMENTS,
  getEditRights,
  INVENTORY_DEPARTMENTS,
  type Rights as ByDepartment,
} from '../src/entities/departments/editRights'
import { SyncPerm, type SyncedType } from '../src/entities/exchangedTypes'
import type { Row, Store, Value } from './store'
import { columnsOf, referencesOf, typeOf } from './tables'

const DEPARTMENT_CLASSES: Record<DepartmentAbbrev, string> = {
  CM: 'CmPermissions',
  HA: 'HaPermissions',
  MU: 'MuPermissions',
  PR: 'PrPermissions',
  SET: 'SetPermissions',
}

/** Their rows concern one user each. */
export const PERMISSION_TYPES = ['Permissions', ...Object.values(DEPARTMENT_CLASSES), 'ProdPermissions'].map(typeOf)

/** Rights are missing for a show, for one of its productions, or for the data of a class. */
export type PermissionErrorType = 1 | 2 | 3

type SentRow = Readonly<Record<string, Value>>

/** Of what no department has to itself, administrators change all but this. */
const SHARED: Record<string, readonly DepartmentAbbrev[]> = {
  EpisodicActors: ACTOR_DEPARTMENTS,
  Vendors: INVENTORY_DEPARTMENTS,
}
const ALL_DEPARTMENTS = DEPARTMENTS.map(({ abbrev }) => abbrev)

interface ShowRights {
  readonly isAdmin: boolean
  readonly canEdit: ByDepartment
}

/** What a user may see and edit. */
export class Rights {
  private readonly shows: ReadonlyMap<Value, ShowRights>
  private readonly productions: ReadonlySet<Value>
  /** also those whose rights are gone */
  private readonly formerShows: ReadonlySet<Value>

  constructor(
    private readonly store: Store,
    userId: number,
  ) {
    const own = (className: string): Row[] => store.rows(className).filter((row) => row.user_id === userId)
    const departments = Object.entries(DEPARTMENT_CLASSES).map(
      ([abbrev, className]) => [abbrev, own(className)] as const,
    )
    this.shows = new Map(
      own('Permissions').map(({ episodic_id, admin_access }) => {
        const ofShow = departments.map(([abbrev, rows]) => [
          abbrev,
          rows.find((row) => row.episodic_id === episodic_id),
        ])
        const isClosed = store.get(typeOf('Episodics'), episodic_id!)?.row.read_only
        return [
          episodic_id!,
          { isAdmin: Boolean(admin_access), canEdit: getEditRights(Object.fromEntries(ofShow), isClosed) },
        ]
      }),
    )
    this.productions = new Set(own('ProdPermissions').map((row) => row.prod_id!))
    const permissions = store.list(typeOf('Permissions')).filter(({ row }) => row.user_id === userId)
    this.formerShows = new Set(permissions.map(({ row }) => row.episodic_id!))
  }

  maySee(showId: Value): boolean {
    return this.shows.has(showId)
  }

  /** Whether the user has it now, or had it once. */
  hasKnown(showId: Value): boolean {
    return this.formerShows.has(showId)
  }

  /** What keeps the user from adding or changing the row, or from deleting it. */
  findError(type: SyncedType, row: SentRow, isDeletion = false): PermissionErrorType | null {
    const show = this.shows.get(this.store.findShow(type, row))
    if (!show) return 1
    const isOpen = ({ prod_id }: SentRow) => !prod_id || this.productions.has(prod_id)
    if (![row, ...this.listReferred(type, row)].every(isOpen)) return 2
    const editors = this.listEditors(type, row, isDeletion)
    const mayEdit = editors ? editors.some((department) => show.canEdit[department]) : show.isAdmin
    return mayEdit ? null : 3
  }

  /** A note on a scene changes what its production shows, whichever production the note names. */
  private listReferred(type: SyncedType, row: SentRow): Row[] {
    return referencesOf(type).flatMap(({ column, target }) => this.store.follow(target, row[column] ?? null)?.row ?? [])
  }

  /** The departments that may each do it. Without any it is for administrators, also in a closed show. */
  private listEditors(type: SyncedType, row: SentRow, isDeletion: boolean): readonly DepartmentAbbrev[] | undefined {
    const { className, requiredPerm } = type
    if (requiredPerm !== SyncPerm.NA) return [SyncPerm[requiredPerm] as DepartmentAbbrev]
    if (className === 'Pictures') return listPhotographers(row)
    if (columnsOf(type).includes('picture_id')) {
      // The photo may arrive later. When it is refused, its tags go with it.
      const photo = this.store.follow(typeOf('Pictures'), row.picture_id ?? null)
      return photo ? listPhotographers(photo.row) : ALL_DEPARTMENTS
    }
    return isDeletion ? undefined : SHARED[className]
  }
}

function listPhotographers({ department }: SentRow): readonly DepartmentAbbrev[] {
  const own = DEPARTMENTS_BY_ID.get(Number(department))
  return own ? [own.abbrev] : ACTOR_DEPARTMENTS
}

export interface Refusal {
  readonly type: SyncedType
  readonly row: SentRow
  readonly error: PermissionErrorType
}

/**
 * What the user is told. There is one dialog, so the first refusal gives the reason. It names nothing of other shows, nor what
 * has gone after all: who may delete a thing needs no right to what goes with it.
 */
export function describeRefusals(store: Store, all: readonly Refusal[], showId: number) {
  const refusals = all.filter(({ type, row }) => !store.get(type, row.id!)?.deleted)
  const [first] = refusals
  if (!first) return undefined
  const refusedShow = store.findShow(first.type, first.row)
  const production = store.get(typeOf('Productions'), first.row.prod_id ?? null)
  return {
    type: first.error,
    current: refusedShow === showId,
    seriesTitle: store.get(typeOf('Episodics'), refusedShow)?.row.series_title,
    prodName: production?.showId === refusedShow ? production.row.prod_name : undefined,
    classes: [...new Set(refusals.map(({ type }) => type.className))],
  }
}
