import { type Expression, type ExpressionBuilder, sql } from 'kysely'
import type { AliasOf } from './aliases'

/**
 * The ORDER BY terms that sort inventory by the number of its character: 2, 10, 10A, B, MULTI (a character with a
 * number for each production), then inventory without a number. Things of the same character are sorted by name.
 */
export function inventoryOrder<DB, TB extends keyof DB>(
  _: ExpressionBuilder<DB, TB>,
  inventory: AliasOf<DB, TB, 'char_first_name'>,
) {
  const column = (name: string) => sql.ref(`${inventory}.${name}`)
  const number = sql`nullif(${column('char_num')}, '')`
  const value = sql`cast(${number} as integer)`
  const byText = (text: Expression<unknown>) => sql`${text} collate nocase nulls last`
  return sql.join([
    sql`${number} is null`,
    sql`${value} = 0`,
    value,
    ...[number, column('char_first_name'), column('name'), column('id')].map(byText),
  ])
}
