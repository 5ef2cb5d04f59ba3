import { type AliasableExpression, type Expression, type RawBuilder, sql, type SqlBool } from 'kysely'
import type { EntityManager } from '../../localDatabase'

// A full-text table finds rows by their words, or by rowid. To find them by a key, their rowids are looked up in the
// ordinary table where SQLite keeps them, which has an index for that.

/** The entity of a search table. Its keys come first. */
export interface SearchTable {
  readonly table: string
  readonly columns: object
}
/** A query that gives the rows as the search table should hold them. */
type Data<Table extends SearchTable> = AliasableExpression<Record<keyof Table['columns'], unknown>>
type Column<Table extends SearchTable> = keyof Table['columns'] & string

/** Rows of an ordinary table, by either of their ids. */
export interface RowIds {
  readonly ids?: readonly string[]
  readonly apiIds?: readonly number[]
}

export function isOneOf(alias: string, { ids = [], apiIds = [] }: RowIds): Expression<SqlBool> {
  const [id, apiId] = [sql.ref(`${alias}.id`), sql.ref(`${alias}.api_id`)]
  if (apiIds.length === 0) return sql`${id} in (${sql.join(ids)})`
  if (ids.length === 0) return sql`${apiId} in (${sql.join(apiIds)})`
  return sql`(${id} in (${sql.join(ids)}) or ${apiId} in (${sql.join(apiIds)}))`
}

export async function insertRows<Table extends SearchTable>(
  { db }: EntityManager,
  { table, columns }: Table,
  data: Data<Table>,
) {
  const names = sql.join(Object.keys(columns).map((name) => sql.ref(name)))
  await sql`insert into ${sql.table(table)} (${names}) select ${names} from ${data}`.execute(db)
}

/** Rewrites these columns of the rows that are there. Indexing a row costs much, so rows that stay the same are left. */
export async function updateRows<Table extends SearchTable>(
  { db }: EntityManager,
  searchTable: Table,
  key: Column<Table>,
  data: Data<Table>,
  columns: readonly Column<Table>[],
) {
  const table = sql.table(searchTable.table)
  const pairs = columns.map((name) => ({ old: sql.ref(`${searchTable.table}.${name}`), fresh: sql.ref(`fresh.${name}`), name: sql.ref(name) }))
  await sql`with fresh as materialized (
      select docid, data.* from ${data} as data join ${rowsOf(searchTable)} on ${keyOf(searchTable, key)} = +data.${sql.ref(key)}
    )
    update ${table} set ${sql.join(pairs.map(({ name, fresh }) => sql`${name} = ${fresh}`))}
    from fresh where ${table}.rowid = docid
    and (${sql.join(pairs.map(({ old }) => old))}) is not (${sql.join(pairs.map(({ fresh }) => fresh))})`.execute(db)
}
