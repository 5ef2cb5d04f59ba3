import { getManager } from '../../database'
import type { SqlRow } from '../../platform/storage/sqliteTypes'

export interface ListClass<Row> {
  new (row: SqlRow): Row
  readonly table: string
}

export async function listAll<Row>(Entity: ListClass<Row>): Promise<Row[]> {
  const rows = await (await getManager()).query(`SELECT * FROM "${Entity.table}"`)
  return rows.map((row) => new Entity(row))
}

export async function listForEpisodic<Row extends { episodic_id: number | null }>(
  Entity: ListClass<Row>,
  episodicId: number,
): Promise<Row[]> {
  const rows = await (await getManager()).query(`SELECT * FROM "${Entity.table}" WHERE episodic_id = ?`, [episodicId])
  return rows.map((row) => new Entity(row))
}
