import { type Kysely, sql, type SqlBool } from 'kysely'
import { type DepartmentAbbrev, getIdsFromDepartmentAbbrevs } from '../../entities/departments/departmentList'
import { EpisodicActorPicture, EpisodicCharacterPicture, PictureScene } from '../../entities/pictures'
import {
  CmChangePicture,
  CmEpisodicItemPicture,
  HaLookPicture,
  MuLookPicture,
  PrEpisodicPropPicture,
  SetPicture,
  SetPiecePicture,
} from '../../entities/departments/pictureLinks'
import { getManager, type Tables } from '../../database'
import { getFittingResearchDbValue, type PictureFilter } from './pictureRepository'

/** A table whose rows tag photos, in a show or in a production. */
interface TagTable {
  readonly table: string
  readonly columns: { episodic_id?: unknown; prod_id?: unknown }
}

const TAGS: TagTable[] = [PictureScene, EpisodicCharacterPicture, EpisodicActorPicture]
const DEPARTMENT_TAGS: Record<DepartmentAbbrev, TagTable[]> = {
  CM: [CmEpisodicItemPicture, CmChangePicture],
  HA: [HaLookPicture],
  MU: [MuLookPicture],
  SET: [SetPicture, SetPiecePicture],
  PR: [PrEpisodicPropPicture],
}

/** How many photos of these departments no view shows, since nobody has tagged them yet. */
export async function getUntaggedPicturesCount(
  episodicId: number,
  departments: readonly DepartmentAbbrev[],
  filter?: PictureFilter,
): Promise<number> {
  const { db } = await getManager()
  const { count } = await untaggedPictures(db, episodicId, departments, filter)
    .select((eb) => eb.fn.countAll<number>().as('count'))
    .executeTakeFirstOrThrow()
  return count
}

function untaggedPictures(
  db: Kysely<Tables>,
  episodicId: number,
  departments: readonly DepartmentAbbrev[],
  filter: PictureFilter = 'continuity',
) {
  const tags = [...TAGS, ...departments.flatMap((department) => DEPARTMENT_TAGS[department])]
  return db
    .selectFrom('pictures as p')
    .where('p.episodic_id', '=', episodicId)
    .where('p.department', 'in', getIdsFromDepartmentAbbrevs(departments))
    .where('p.fitting_research', '=', getFittingResearchDbValue(filter))
    .where((eb) => eb.not(eb.or(tags.map((tag) => isTaggedBy(tag, episodicId)))))
}

/** The plus signs keep SQLite from looking through all tags of the show for each picture. */
function isTaggedBy({ table, columns }: TagTable, episodicId: number) {
  const ofShow = columns.episodic_id
    ? sql`+episodic_id = ${episodicId}`
    : sql`+prod_id in (select api_id from productions where episodic_id = ${episodicId})`
  return sql<SqlBool>`exists (
    select 1 from ${sql.table(table)} where picture_id in (p.id, cast(p.api_id as text)) and ${ofShow}
  )`
}
