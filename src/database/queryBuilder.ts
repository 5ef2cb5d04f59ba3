import {
  type CompiledQuery,
  type DatabaseConnection,
  type Driver,
  Kysely,
  type QueryResult,
  SqliteAdapter,
  SqliteIntrospector,
  SqliteQueryCompiler,
} from 'kysely'
import type { SqliteDatabase, SqlValue } from '../platform/storage/sqliteTypes'
import type { Tables } from './tables'

export type Session = Pick<SqliteDatabase, 'run' | 'batch'>

/** A Kysely query builder that runs its queries on `session`. Only `startTransaction` can begin transactions. */
export function queryBuilder(session: Session): Kysely<Tables> {
  return new Kysely<Tables>({
    dialect: {
      createAdapter: () => new SqliteAdapter(),
      createDriver: () => new SessionDriver(session),
      createIntrospector: (db) => new SqliteIntrospector(db),
      createQueryCompiler: () => new SqliteQueryCompiler(),
    },
  })
}

class SessionDriver implements Driver {
  private readonly connection: DatabaseConnection

  constructor(session: Session) {
    this.connection = {
      async executeQuery<Row>({ sql, parameters }: CompiledQuery): Promise<QueryResult<Row>> {
        const { rows, changes } = await session.run(sql, parameters as SqlValue[])
        return { rows: rows as Row[], numAffectedRows: BigInt(changes) }
      },
      streamQuery() {
        throw new Error('Rows are read all at once')
      },
    }
  }

  async init() {}
  async destroy() {}
  async releaseConnection() {}
  async acquireConnection() {
    return this.connection
  }

  beginTransaction = useQueue
  commitTransaction = useQueue
  rollbackTransaction = useQueue
}

async function useQueue(): Promise<never> {
  throw new Error('Transactions are begun with startTransaction')
}
