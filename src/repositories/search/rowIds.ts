import { type Expression, type ExpressionBuilder, sql, type SqlBool } from 'kysely'
import type { AliasOf } from '../sql/aliases'

/** Some rows of a table, each by one of its ids or by both. */
export interface RowIds {
  readonly ids: readonly string[]
  readonly apiIds: readonly number[]
}

/** At least one id has to be given. An empty list is left out, since it would keep the other from using its index. */
export function isOneOf<DB, TB extends keyof DB>(
  _: ExpressionBuilder<DB, TB>,
  table: AliasOf<DB, TB, 'id'> & AliasOf<DB, TB, 'api_id'>,
  { ids, apiIds }: RowIds,
): Expression<SqlBool> {
  const isIn = (column: string, values: readonly unknown[]) =>
    values.length > 0 ? [sql`${sql.ref(`${table}.${column}`)} in (${sql.join(values)})`] : []
  return sql`(${sql.join([...isIn('id', ids), ...isIn('api_id', apiIds)], sql` or `)})`
}
