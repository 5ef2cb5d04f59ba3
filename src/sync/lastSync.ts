import type { DateTime } from '../entities/columnTransformers'
import { momentTransformer, toStoredMoment } from '../entities/columnTransformers'
import { EpisodicLastSync, PermsLastSync, RefLastSync } from '../entities/syncRecords'
import { SyncBy, type SyncedType, TYPES } from '../entities/exchangedTypes'
import { type EntityManager, getCustomRepository, startTransaction } from '../database'
import type { Statement } from '../platform/storage/sqliteTypes'

// The server sends what has changed since the device last asked, and judges that type by type. Hence one time for each
// type: of a show, of a user's permissions, or, for what all shows share, of the device.

export type LastSync = EpisodicLastSync | PermsLastSync | RefLastSync
type LastSyncClass<Row> = { new (record?: object): Row; readonly table: LastSyncTable }
type LastSyncTable = 'episodic_last_sync' | 'perms_last_sync' | 'ref_last_sync'

class LastSyncRepository<Row extends LastSync> {
  constructor(
    readonly manager: EntityManager,
    private readonly Entity: LastSyncClass<Row>,
    private readonly types: readonly SyncedType[],
  ) {}

  /** The owner's rows, after those that were missing have been made, without a time. */
  protected async createMissing(owner: Partial<Record<'episodic_id' | 'user_id', number>>): Promise<Row[]> {
    const owned =
      Object.keys(owner)
        .map((column) => `${column} = ?`)
        .join() || 'true'
    const found = await this.manager.query(`SELECT * FROM ${this.Entity.table} WHERE ${owned}`, Object.values(owner))
    const rows = found.map((row) => new this.Entity(row))
    const known = new Set(rows.map((row) => row.type_id))
    for (const type of this.types) {
      if (!known.has(type.id)) rows.push(await this.manager.save(new this.Entity({ ...owner, type_id: type.id })))
    }
    return rows
  }

  /**
   * Takes the rows as they were when the server was asked. If another sync has ended since, the older answer counts:
   * the server has told neither of them what was deleted between the two.
   */
  async updateTime(rows: readonly LastSync[], time: string): Promise<void> {
    const answered = stored(time)
    await this.manager.batch(
      rows.map(({ id, last_sync_time }): Statement => [
        `UPDATE ${this.Entity.table} SET last_sync_time =
           CASE WHEN last_sync_time IS ? THEN ? ELSE min(last_sync_time, ?) END
         WHERE id = ?`,
        [stored(last_sync_time), answered, answered, id],
      ]),
    )
  }
}

const stored = (time: unknown) => (toStoredMoment(time) ?? null) as string | null

/** The clocks of a server that consists of several machines, or counts whole seconds, differ by no more than this. */
const LAG = 10_000
const PAUSE = 1000
const PATIENCE = 15_000

interface Refusal {
  /** The time of the last refused reply. */
  answered: string
  /** When the first one came. */
  since: number
}

/** By the newest time that was asked with: each reply that is taken changes that. */
const refusals = new Map<string, Refusal>()

/**
 * Something on the way may deliver a former reply again. The server hasn't got the question then. So the device asks again
 * until there is a newer reply, or else it is a broken connection. When even newer replies are far too early, the server's
 * clock has gone back, and the device forgets its times: they tell nothing any more.
 *
 * `justBefore` is the time of the reply before, when that belongs to the same run and isn't the same one. This one may be
 * slightly earlier: else each change would have to be sent twice.
 */
export async function mustAskAgain(time: string, asked: readonly LastSync[], justBefore?: string): Promise<boolean> {
  const answered = stored(time)
  if (justBefore && isClose(answered!, stored(justBefore)!)) return false
  const newest = asked
    .flatMap(({ last_sync_time }) => stored(last_sync_time) ?? [])
    .sort()
    .at(-1)
  if (!answered || !newest || answered > newest) return false
  const former = refusals.get(newest)
  const since = former?.since ?? Date.now()
  refusals.set(newest, { answered, since })
  if (isClose(answered, newest) && Date.now() - since < PATIENCE) {
    await new Promise((resolve) => setTimeout(resolve, PAUSE))
    return true
  }
  if (!former || answered <= former.answered) throw new Error('Network request failed')
  await startTransaction(forgetTimes)
  return true
}

const isClose = (answered: string, newest: string) => Date.parse(answered) > Date.parse(newest) - LAG

async function forgetTimes({ db }: EntityManager) {
  await db.updateTable('episodic_last_sync').set({ last_sync_time: null }).execute()
  await db.updateTable('ref_last_sync').set({ last_sync_time: null }).execute()
  // Who asks for rights without a time isn't told which are gone.
  const longAgo = '2000-01-01T00:00:00.000Z'
  await db.updateTable('perms_last_sync').set({ last_sync_time: longAgo }).execute()
}

export class EpisodicLastSyncRepository extends LastSyncRepository<EpisodicLastSync> {
  constructor(manager: EntityManager) {
    super(
      manager,
      EpisodicLastSync,
      TYPES.filter((type) => type.syncBy === SyncBy.Episodic),
    )
  }

  createAndListByEpisodicId(episodicId: number) {
    return this.createMissing({ episodic_id: episodicId })
  }

  async getLastSynced(episodicId: number): Promise<DateTime | null> {
    const newest = await this.manager.db
      .selectFrom('episodic_last_sync')
      .select((eb) => eb.fn.max('last_sync_time').as('time'))
      .where('episodic_id', '=', episodicId)
      .executeTakeFirst()
    return (momentTransformer.from(newest?.time) as DateTime | undefined) ?? null
  }
}

export class PermsLastSyncRepository extends LastSyncRepository<PermsLastSync> {
  constructor(manager: EntityManager) {
    super(
      manager,
      PermsLastSync,
      TYPES.filter((type) => type.perms),
    )
  }

  createAndListByUserId(userId: number) {
    return this.createMissing({ user_id: userId })
  }

  /** After a show's reply, which holds rights as they were at its time: the next permission sync begins there. */
  async goBack(userId: number, time: string): Promise<void> {
    await this.manager.db
      .updateTable('perms_last_sync')
      .set({ last_sync_time: stored(time) })
      .where('user_id', '=', userId)
      .where('last_sync_time', '>', stored(time))
      .execute()
  }
}

export class RefLastSyncRepository extends LastSyncRepository<RefLastSync> {
  constructor(manager: EntityManager) {
    super(
      manager,
      RefLastSync,
      TYPES.filter((type) => type.syncBy === SyncBy.Ref),
    )
  }

  createAndList() {
    return this.createMissing({})
  }
}

export const episodicLastSync = {
  createAndListByEpisodicId: (episodicId: number) =>
    startTransaction((manager) =>
      manager.getCustomRepository(EpisodicLastSyncRepository).createAndListByEpisodicId(episodicId),
    ),
  getLastSynced: async (episodicId: number) =>
    (await getCustomRepository(EpisodicLastSyncRepository)).getLastSynced(episodicId),
}

export const permsLastSync = {
  createAndListByUserId: (userId: number) =>
    startTransaction((manager) => manager.getCustomRepository(PermsLastSyncRepository).createAndListByUserId(userId)),
}

export const refLastSync = {
  createAndList: () =>
    startTransaction((manager) => manager.getCustomRepository(RefLastSyncRepository).createAndList()),
}
