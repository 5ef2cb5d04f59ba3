import type { SqlRow, SqlValue } from '../platform/storage/sqliteTypes'
import type { Column, Relation } from './columns'
import { datetime, int, integer, key, uuid } from './columns'

export type Columns = Record<string, Column | Relation>

type Value<C> = C extends { types?: { value: infer V } } ? V : never
type Stored<C> = C extends { types?: { stored: infer S } } ? S : never
type ColumnNames<C> = { [K in keyof C]: C[K] extends Relation ? never : K }[keyof C]

/** The fields of an entity. Those that were never set are undefined. */
export type Fields<C> = { -readonly [K in keyof C]: Value<C[K]> }
/** A row as the database has it. */
export type StoredRow<C> = { -readonly [K in ColumnNames<C>]: Stored<C[K]> }
/** What an entity can be made from: its fields, in either form. */
export type EntityRecord<C> = { [K in keyof C]?: Value<C[K]> | Stored<C[K]> | null }

interface EntityMethods<C> {
  /** Copies the record, extra entries included, and converts what the columns convert. */
  assign(record?: EntityRecord<C>): void
}

interface EntityClass<Table extends string = string, C = Columns, Methods = EntityMethods<C>> {
  new (record?: EntityRecord<C>): Fields<C> & Methods
  readonly table: Table
  readonly columns: C
}

/**
 * Describes a table once: the class of its rows, their conversions, the columns of a download and the types of
 * every query come from here. Subclasses declare no fields of their own: these would wipe what was assigned.
 */
export function entity<const Table extends string, C extends Columns>(table: Table, columns: C): EntityClass<Table, C> {
  const unset: Record<string, unknown> = Object.fromEntries(Object.keys(columns).map((name) => [name, undefined]))
  const converted = Object.entries(columns).flatMap(([name, column]) =>
    column.kind !== 'relation' && column.from ? [{ name, from: column.from }] : [],
  )
  function convert(fields: Record<string, unknown>, record: object) {
    for (const { name, from } of converted) {
      if (name in record) fields[name] = from(fields[name])
    }
  }

  class Entity {
    static readonly table = table
    static readonly columns = columns

    constructor(record?: object) {
      // Thousands of rows are read at once, and to set each field of `this` would take five times as long.
      const fields = { ...unset, ...record }
      if (record) convert(fields, record)
      return Object.setPrototypeOf(fields, Object.getPrototypeOf(this))
    }

    assign(record?: object) {
      if (record) convert(Object.assign(this as Record<string, unknown>, record), record)
    }
  }
  return Entity as unknown as EntityClass<Table, C>
}

/** Rows that the device can make: a local id, and the server's once it has the row. */
export const localIds = { id: uuid, api_id: int }
/** Rows that only the server makes. */
export const serverId = { api_id: key(integer) }
/** Who changed and made the row, and when. */
export const audit = { last_updated_user: int, created_by: int, last_updated_time: datetime, date_created: datetime }

type LocalIds = typeof localIds

/** The base of the tables whose rows the device can make. */
export interface MobileCreatable {
  id: string
  api_id: number | null
  /** The user whose change the server has still to get. */
  dirty: number | null
  /** By this text the server and other rows refer to the row: its server id once it has one, else its local id. */
  getSyncId(): string
}

export function mobileCreatable<const Table extends string, C extends Columns>(
  table: Table,
  columns: C,
): EntityClass<Table, LocalIds & C, EntityMethods<LocalIds & C> & MobileCreatable> {
  class Entity extends (entity(table, { ...localIds, ...columns }) as new () => object) {
    getSyncId() {
      return getSyncId(this as unknown as MobileCreatable)
    }
  }
  return Entity as ReturnType<typeof mobileCreatable<Table, C>>
}

export function getSyncId(row: { id: string; api_id: number | null }): string {
  return row.api_id ? String(row.api_id) : row.id
}

/** Those that devices give are UUIDs, the server's are numbers. */
export const isLocalId = (id: unknown) => String(id).length === 36

/** The record's columns as the database stores them. Fields that were never set are left out. */
export function toStored({ columns }: { columns: Columns }, record: object): SqlRow {
  const fields = record as Record<string, unknown>
  const stored: SqlRow = {}
  for (const name in columns) {
    const column = columns[name]!
    const value = fields[name]
    if (value !== undefined && column.kind !== 'relation') stored[name] = column.to(value) as SqlValue
  }
  return stored
}
