import type { Kysely } from 'kysely'
import type { Column } from '../entities/columns'
import { type Columns, toStored } from '../entities/entity'
import type { SqlRow, SqlValue, Statement } from '../platform/storage/sqliteTypes'
import { randomUUID } from '../platform/uuid'
import { queryBuilder, type Session } from './queryBuilder'
import { insertRow, updateRow } from './statements'
import type { Tables } from './tables'

/** A class whose methods run queries with the `EntityManager` that the constructor gets. */
export type RepositoryClass<R> = new (manager: EntityManager) => R

export class EntityManager {
  private builder: Kysely<Tables> | undefined

  constructor(private readonly session: Session) {}

  get db(): Kysely<Tables> {
    return (this.builder ??= queryBuilder(this.session))
  }

  getCustomRepository<R>(Repository: RepositoryClass<R>): R {
    return new Repository(this)
  }

  async query(sql: string, parameters?: readonly SqlValue[]): Promise<SqlRow[]> {
    return (await this.session.run(sql, parameters)).rows
  }

  batch(statements: readonly Statement[]): Promise<SqlRow[][]> {
    return this.session.batch(statements)
  }

  async findOne<E extends object>(Entity: ClassOf<E>, key: SqlValue): Promise<E | null> {
    const [row] = await this.query(`SELECT * FROM "${Entity.table}" WHERE "${keyOf(Entity)}" = ?`, [key])
    return row ? new Entity(row) : null
  }

  /** Updates the entity's row, or inserts a new one. If `id` is the table's key and missing, the new row gets a UUID. */
  async save<E extends object>(entity: E): Promise<E> {
    const Entity = classOf(entity)
    const key = rowKey(entity)
    if (key) {
      const { changes } = await this.session.run(
        ...updateRow(Entity.table, key.name, key.value, toStored(Entity, entity)),
      )
      if (changes > 0) return entity
    }
    if (keyOf(Entity) === 'id') (entity as { id?: SqlValue }).id ??= randomUUID()
    await this.session.run(...insertRow(Entity.table, toStored(Entity, entity)))
    return entity
  }

  async remove(entity: object): Promise<void> {
    const key = rowKey(entity)
    if (!key) throw new Error('A row without an id cannot be removed')
    await this.session.run(`DELETE FROM "${classOf(entity).table}" WHERE "${key.name}" = ?`, [key.value])
  }
}

interface ClassOf<E> {
  new (record?: SqlRow): E
  readonly table: string
  readonly columns: Columns
}

function classOf(entity: object) {
  return entity.constructor as unknown as ClassOf<object>
}

function keyOf({ columns }: ClassOf<object>): string {
  return Object.keys(columns).find((name) => (columns[name] as Column).isKey)!
}

/** Returns the column and value that identify the row: its key or, for old rows without one, its `api_id`. */
function rowKey(entity: object): { name: string; value: SqlValue } | null {
  const fields = entity as Record<string, SqlValue | undefined>
  for (const name of [keyOf(classOf(entity)), 'api_id']) {
    const value = fields[name]
    if (value != null) return { name, value }
  }
  return null
}
