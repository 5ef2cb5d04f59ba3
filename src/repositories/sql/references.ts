import { type Expression, type ExpressionBuilder, sql, type SqlBool, type StringReference } from 'kysely'
import type { AliasOf } from './aliases'

// A reference to a row that the device can make holds the row's server id as text, or its local id when the row had no
// server id yet. Which of these two finds rows quickly depends on where the query comes from.

/** From a thing to the rows that refer to it: `link.thing_id IN (thing.id, thing.api_id)`. */
export function refersTo<DB, TB extends keyof DB & string>(
  _: ExpressionBuilder<DB, TB>,
  reference: StringReference<DB, TB>,
  thing: TB,
): Expression<SqlBool> {
  return sql`${sql.ref(reference)} in (${sql.ref(`${thing}.id`)}, cast(${sql.ref(`${thing}.api_id`)} as text))`
}

/**
 * From a reference to its thing: `thing.id = link.thing_id OR thing.api_id = link.thing_id`. Some references are in
 * columns for numbers: without the cast no index would find a local id for these.
 */
export function isReferredToBy<DB, TB extends keyof DB & string>(
  _: ExpressionBuilder<DB, TB>,
  thing: TB,
  reference: StringReference<DB, TB>,
): Expression<SqlBool> {
  const [id, apiId, value] = [sql.ref(`${thing}.id`), sql.ref(`${thing}.api_id`), sql.ref(reference)]
  return sql`(${id} = cast(${value} as text) or ${apiId} = ${value})`
}

/** For queries that come from either side: both of the above, so that SQLite can choose. */
export function isReferenceTo<DB, TB extends keyof DB & string>(
  eb: ExpressionBuilder<DB, TB>,
  reference: StringReference<DB, TB>,
  thing: TB,
): Expression<SqlBool> {
  return eb.and([refersTo(eb, reference, thing), isReferredToBy(eb, thing, reference)])
}

/** A row by what its reader knew of it: a sync may have given it a server id since. */
export interface KnownIds {
  id?: string | null
  api_id?: number | null
}

/** Whether the reference names this row. Missing ids name nothing. */
export function refersToRow(reference: string, { id, api_id }: KnownIds): Expression<SqlBool> {
  return sql`${sql.ref(reference)} in (${id ?? null}, ${api_id ? String(api_id) : null})`
}

/** What references to the row hold: its server id as text, or else its local id. */
export function syncIdOf<DB, TB extends keyof DB & string>(_: ExpressionBuilder<DB, TB>, thing: TB) {
  return sql<string>`coalesce(cast(${sql.ref(`${thing}.api_id`)} as text), ${sql.ref(`${thing}.id`)})`
}

/** A local or a server id. */
export type RowId = string | number

/** Whether the row has this local or server id. */
export function hasId<DB, TB extends keyof DB>(
  _: ExpressionBuilder<DB, TB>,
  row: AliasOf<DB, TB, 'id'> & AliasOf<DB, TB, 'api_id'>,
  id: RowId,
): Expression<SqlBool> {
  return sql`(${sql.ref(`${row}.id`)} = ${String(id)} or ${sql.ref(`${row}.api_id`)} = ${id})`
}
