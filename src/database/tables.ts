import type { ColumnType } from 'kysely'
import type { StoredRow } from '../entities/entity'
import type { entityIndex } from '../entities/entityIndex'

type Entities = (typeof entityIndex)[number]
type Table<E> = E extends { columns: infer C } ? TableColumns<StoredRow<C>> : never
/** Every column may be left out of an insert: the schema knows which ones it needs. */
type TableColumns<Row> = { [K in keyof Row]: ColumnType<Row[K], Row[K] | null | undefined, Row[K] | null> }

/** The tables as queries see them. */
export type Tables = { [E in Entities as E['table']]: Table<E> }
