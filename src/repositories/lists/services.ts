import { PrWrapBox } from '../../entities/departments/wrapBoxes'
import { getManager } from '../../database'
import type { SqlRow } from '../../platform/storage/sqliteTypes'
import { refersTo } from '../sql/references'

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

/** The boxes in which a prop, named by its local id, is packed. */
export async function getPrWrapBoxesForEpProp(epPropId: string): Promise<PrWrapBox[]> {
  const { db } = await getManager()
  const packed = db
    .selectFrom('episodic_props as prop')
    .innerJoin('pr_wrap_box_episodic_props as link', (join) =>
      join.on((eb) => refersTo(eb, 'link.episodic_prop_id', 'prop')),
    )
    .select('link.pr_wrap_box_id')
    .where('prop.id', '=', epPropId)
  const rows = await db.selectFrom('pr_wrap_boxes').selectAll().where('api_id', 'in', packed).execute()
  return rows.map((row) => new PrWrapBox(row))
}
