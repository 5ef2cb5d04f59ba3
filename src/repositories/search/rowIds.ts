import { type ExpressionBuilder, sql, type SqlBool } from 'kysely'
import type { AliasOf } from '../sql/aliases'

/** Some rows of a table, by either of their ids. */
export interface RowIds {
  readonly ids?: readonly string[]
  readonly apiIds?: readonly number[]
}

export function isOneOf<DB, TB extends keyof DB>(
  _: ExpressionBuilder<DB, TB>,
  alias: AliasOf<DB, TB, 'id'> & AliasOf<DB, TB, 'api_id'>,
  { ids = [], apiIds = [] }: RowIds,
) {
  return sql<SqlBool>`(${sql.ref(`${alias}.id`)} in (${sql.join(ids)}) or ${sql.ref(`${alias}.api_id`)} in (${sql.join(apiIds)}))`
}
