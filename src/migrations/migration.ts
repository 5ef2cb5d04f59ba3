import type { SchemaEditor } from './schemaEditor'

/** One step of the schema's history. It has run on people's devices: never change it, add another one. */
export interface Migration {
  /** Databases remember it. Its last 13 digits, the time of writing in milliseconds, give the order. */
  readonly name: string
  up(schema: SchemaEditor): Promise<void>
}

/** A migration made of SQL statements. */
export function migration(name: string, ...statements: string[]): Migration {
  return {
    name,
    async up(schema) {
      for (const statement of statements) await schema.run(statement)
    },
  }
}

/** One CREATE INDEX statement for each column. */
export function indexes(table: string, ...columns: string[]): string[] {
  return columns.map((column) => `CREATE INDEX ${table}_${column} ON ${table}(${column})`)
}

export const auditColumns = `last_updated_user int,
    created_by int,
    last_updated_time datetime,
    date_created datetime`
