import { type Expression, type ExpressionBuilder, type Kysely, sql, type SqlBool } from 'kysely'
import { type EntityManager, sqlBatch, type Tables } from '../../database'
import { type DepartmentAbbrev, getIdsFromDepartmentAbbrevs } from '../../entities/departments/departmentList'
import { Picture } from '../../entities/pictures'
import { sortPictures } from '../../text/orderings'
import { chunkArray } from '../sql/chunkArray'
import type { LookDepartment } from '../sql/lookTables'
import { isReferredToBy, refersTo } from '../sql/references'
import { getIntExtSelect, getSceneEpisodeNumberSelect, getSceneNumberSelect } from '../sql/sceneNumbers'
import { getFittingResearchDbValue, type PictureFilter } from './pictureFilter'
import { linkOf, TAG_KINDS, type TagType } from './tagKinds'

/** What every gallery needs of a photo. */
const COLUMNS = [
  'p.id',
  'p.api_id',
  'p.file_name',
  'p.department',
  'p.downloaded',
  'p.upload',
  'p.needs_upload',
  'p.uploaded_not_downloaded',
  'p.description',
] as const

/** What somebody wears: in each of these departments photos have tags of one kind for it. */
const LOOK_TYPES = { CM: 'change', HA: 'hair', MU: 'makeup' } as const satisfies Record<LookDepartment, TagType>
type LookType = (typeof LOOK_TYPES)[LookDepartment]

const lookTypeOf = (linkTable: string) =>
  Object.values(LOOK_TYPES).find((type) => TAG_KINDS[type].Link.table === linkTable)!

/** Set decoration has no notes, and no photo beside them, on scenes and characters. */
const DEPARTMENTS_WITH_NOTES = ['CM', 'HA', 'MU', 'PR'] as const

type ThingColumn<T extends TagType> = (typeof TAG_KINDS)[T]['column']

/** The photos that views and galleries show. */
export class GalleryRepository {
  private readonly db: Kysely<Tables>

  constructor(readonly manager: EntityManager) {
    this.db = manager.db
  }

  /** For each thing the main photo comes first, then the oldest. */
  async getByThings<T extends 'episodic_prop' | 'episodic_item' | 'set_piece'>(type: T, ids: readonly string[]) {
    const column = TAG_KINDS[type].column as ThingColumn<T>
    return this.inChunks(ids, (chunk) =>
      this.withThings(type)
        .select(['p.date_created', 'link.main_photo', sql.ref<string>('thing.id').as(column)])
        .where('thing.id', 'in', chunk)
        .orderBy('link.main_photo', 'desc')
        .orderBy('p.date_created')
        .execute(),
    )
  }

  /**
   * Photos of costume changes or looks, for their thumbnails: one for each of those that the server knows, its main photo
   * if there is one, then all that it doesn't know yet.
   */
  async getThumbnails(type: LookType, ids: readonly string[]) {
    return this.inChunks(ids, async (chunk) => {
      const photos = this.withThings(type)
        .select(['p.fitting_research', 'thing.id as change_id'])
        .where('thing.id', 'in', chunk)
      // Of each group SQLite gives the row that holds the maximum.
      const known = photos
        .select((eb) => eb.fn.max('link.main_photo').as('main_photo'))
        .where('link.api_id', 'is not', null)
        .groupBy('thing.id')
      const unknown = photos.select('link.main_photo').where('link.api_id', 'is', null)
      return (await sqlBatch(this.manager, [known, unknown])).flat()
    })
  }

  async getByChangeLookIds(
    ids: readonly string[],
    filter: PictureFilter | undefined,
    _changeTable: string,
    linkTable: string,
  ) {
    return this.inChunks(ids, (chunk) =>
      this.withThings(lookTypeOf(linkTable))
        .select(['p.fitting_research', 'thing.id as change_id'])
        .where('thing.id', 'in', chunk)
        .where(isOfKind(filter))
        .execute(),
    )
  }

  /** The character's photos of a department that show none of its changes or looks. */
  async getUntaggedByEpCharId(epCharId: number, filter: PictureFilter | undefined, linkTable: string) {
    const type = lookTypeOf(linkTable)
    const rows = await this.ofCharacter(epCharId)
      .selectAll('p')
      .where('p.department', '=', departmentOf(type))
      .where(isOfKind(filter))
      .where(hasNoTag([type]))
      .groupBy(['p.id', 'p.api_id'])
      .orderBy('character.main_photo', 'desc')
      .orderBy('character.date_created')
      .execute()
    return rows.map((row) => new Picture(row))
  }

  /**
   * The photos of a scene, in one list for each way in which they are tied to its characters: not at all, to a character,
   * and to what somebody wears in each of the departments.
   */
  async getSceneGalleryPictures(sceneId: number, departments: readonly DepartmentAbbrev[], filter?: PictureFilter) {
    const ids = getIdsFromDepartmentAbbrevs(departments)
    const photos = this.ofScene(sceneId)
      .select([...COLUMNS, 'p.fitting_research', 'p.date_created'])
      .where(isOfKind(filter))
    const untagged = photos
      .where('p.department', 'in', ids)
      .where(hasNoTag(['character', ...Object.values(LOOK_TYPES)]))
      .orderBy('p.department')
      .orderBy('scene.main_photo', 'desc')
      .orderBy('p.date_created')
    const ofCharacters = photos
      .innerJoin('episodic_character_pictures as character', (join) =>
        join.on((eb) => refersTo(eb, 'character.picture_id', 'p')),
      )
      .select(['character.episodic_character_id', 'scene.main_photo', 'character.main_photo as char_main_photo'])
      .where('p.department', 'in', ids)
      .orderBy('scene.main_photo', 'desc')
      .orderBy('p.date_created')
    const shown = Object.entries(LOOK_TYPES).filter(([department]) =>
      departments.includes(department as LookDepartment),
    )
    return sqlBatch(this.manager, [
      untagged,
      ofCharacters,
      ...shown.map(([, type]) => {
        const { Link, Thing } = linkOf(type)
        return photos
          .innerJoin(`${Link.table} as link`, (join) => join.on((eb) => refersTo(eb, 'link.picture_id', 'p')))
          .innerJoin(`${Thing.table} as thing`, (join) =>
            join.on((eb) => isReferredToBy(eb, 'thing', 'link.change_id')),
          )
          .innerJoin('characters as c', 'c.api_id', 'thing.char_id')
          .select(['c.episodic_character_id', 'scene.main_photo'])
          .where('p.department', '=', departmentOf(type))
      }),
    ])
  }

  /** The photos of a character: those in scenes of the productions, and those in no scene at all. */
  async getForEpChar(
    episodicId: number,
    epCharId: number,
    departments: readonly DepartmentAbbrev[],
    productionIds: readonly number[],
    filter: PictureFilter | undefined,
    sortBy: string,
  ) {
    const photos = this.ofCharacter(epCharId)
      .select([...COLUMNS, 'p.fitting_research'])
      .where('p.episodic_id', '=', episodicId)
      .where('p.department', 'in', getIdsFromDepartmentAbbrevs(departments))
      .where(isOfKind(filter))
      .orderBy('character.main_photo', 'desc')
      .orderBy('p.date_created')
    const inNoScene = photos.select(sql.lit(null).as('scene_api_id')).where(hasNoTag(['scene']))
    const inScenes = photos
      .innerJoin('picture_scenes as scene', (join) => join.on((eb) => refersTo(eb, 'scene.picture_id', 'p')))
      .select([
        'p.date_created',
        'scene.scene_id as scene_api_id',
        'scene.main_photo',
        'character.main_photo as char_main_photo',
      ])
      .where('scene.prod_id', 'in', productionIds)
    const byDay = inScenes
      .innerJoin('scenes as s', 's.api_id', 'scene.scene_id')
      .select(['s.shoot_time', 's.script_day'])
      .groupBy(['p.id', 'p.api_id', 's.script_day'])
    const [others, found] = await sqlBatch(this.manager, [inNoScene, sortBy === 'script_date' ? byDay : inScenes])
    return sortPictures([...others, ...found])
  }

  /** The photos of a change or look, a row for each scene that they show, with its details. */
  changeGallery(changeId: string, filter: PictureFilter | undefined, department: LookDepartment) {
    return this.withThings(LOOK_TYPES[department])
      .innerJoin('productions as prod', 'prod.api_id', 'thing.prod_id')
      .innerJoin('episodics as e', 'e.api_id', 'prod.episodic_id')
      .leftJoin('picture_scenes as scene', (join) =>
        join.on((eb) => refersTo(eb, 'scene.picture_id', 'p')).onRef('scene.prod_id', '=', 'thing.prod_id'),
      )
      .leftJoin('scenes as s', 's.api_id', 'scene.scene_id')
      .leftJoin('script_locations as l', (join) => join.on((eb) => isReferredToBy(eb, 'l', 's.scene_location_id')))
      .select((eb) => ['p.fitting_research', ...sceneDetails(eb)])
      .where('thing.id', '=', changeId)
      .where('p.department', '=', departmentOf(LOOK_TYPES[department]))
      .where(isOfKind(filter))
      .orderBy('link.main_photo', 'desc')
      .orderBy('p.date_created')
  }

  setGallery(setId: number, filter: PictureFilter | undefined) {
    return this.db
      .selectFrom('set_pictures as link')
      .innerJoin('pictures as p', (join) => join.on((eb) => isReferredToBy(eb, 'p', 'link.picture_id')))
      .leftJoin('picture_scenes as scene', (join) => join.on((eb) => refersTo(eb, 'scene.picture_id', 'p')))
      .leftJoin('scenes as s', 's.api_id', 'scene.scene_id')
      .leftJoin('productions as prod', 'prod.api_id', 's.prod_id')
      .leftJoin('episodics as e', 'e.api_id', 'prod.episodic_id')
      .leftJoin('script_locations as l', (join) => join.on((eb) => isReferredToBy(eb, 'l', 's.scene_location_id')))
      .select((eb) => [...COLUMNS, 'p.fitting_research', 'link.establishing', ...sceneDetails(eb)])
      .where('link.set_id', '=', setId)
      .where('p.department', '=', departmentOf('set'))
      .where(isOfKind(filter))
      .orderBy('link.main_photo', 'desc')
      .orderBy('p.date_created')
  }

  /** The scene's photos that show what is worn, or who wears it: the main one first, then the oldest. */
  async getRelated(type: LookType, changeId: string, epCharId: number, sceneId: number): Promise<Picture[]> {
    const { Link, Thing } = linkOf(type)
    const ofLook = sql`(
      select max(coalesce(link.main_photo, 0)) from ${sql.table(Link.table)} as link
      where link.picture_id in (p.id, cast(p.api_id as text)))`
    const rows = await this.ofScene(sceneId)
      .selectAll('p')
      .where('p.department', '=', departmentOf(type))
      .where((eb) =>
        eb.or([
          eb.exists(
            eb
              .selectFrom(`${Thing.table} as thing`)
              .innerJoin(`${Link.table} as link`, (join) => join.on((on) => refersTo(on, 'link.change_id', 'thing')))
              .select('link.id')
              .where('thing.id', '=', changeId)
              .where((on) => refersTo(on, 'link.picture_id', 'p')),
          ),
          eb.exists(
            eb
              .selectFrom('episodic_character_pictures as character')
              .select('character.id')
              .where('character.episodic_character_id', '=', epCharId)
              .where((on) => refersTo(on, 'character.picture_id', 'p')),
          ),
        ]),
      )
      .groupBy(['p.id', 'p.api_id'])
      .orderBy(ofLook, 'desc')
      .orderBy('p.date_created')
      .execute()
    return rows.map((row) => new Picture(row))
  }

  async getSetPicturesBySceneId(sceneId: number) {
    return this.ofScene(sceneId)
      .innerJoin('set_pictures as link', (join) => join.on((eb) => refersTo(eb, 'link.picture_id', 'p')))
      .select([...COLUMNS, 'link.main_photo', 'link.set_id'])
      .where('p.department', '=', departmentOf('set'))
      .orderBy('link.main_photo', 'desc')
      .orderBy('p.date_created')
      .execute()
  }

  async getForSceneNotTaggedToSet(sceneId: number): Promise<Picture[]> {
    const rows = await this.ofScene(sceneId)
      .selectAll('p')
      .where('p.department', '=', departmentOf('set'))
      .where(hasNoTag(['set']))
      .execute()
    return rows.map((row) => new Picture(row))
  }

  async getMainSetPicture(setId: number): Promise<Picture | null> {
    const row = await this.db
      .selectFrom('set_pictures as link')
      .innerJoin('pictures as p', (join) => join.on((eb) => isReferredToBy(eb, 'p', 'link.picture_id')))
      .selectAll('p')
      .where('link.set_id', '=', setId)
      .where('link.main_photo', '=', 1)
      .executeTakeFirst()
    return row ? new Picture(row) : null
  }

  async getForCharacter(epCharId: number, departmentIds: readonly number[]) {
    return this.ofCharacter(epCharId)
      .select(['p.id', 'p.api_id', 'p.file_name', 'p.department'])
      .select(['character.episodic_character_id', 'character.main_photo'])
      .where('p.department', 'in', departmentIds)
      .execute()
  }

  /** What stands for a scene or a character in each department: its main photo there, or else the oldest. */
  async getMainPhotos(type: 'scene' | 'character', id: number, departments: readonly DepartmentAbbrev[]) {
    const shown = DEPARTMENTS_WITH_NOTES.filter((department) => departments.includes(department))
    const { Link, column } = linkOf(type)
    const photos = await sqlBatch(
      this.manager,
      getIdsFromDepartmentAbbrevs(shown).map((department) =>
        this.db
          .selectFrom(`${Link.table} as link`)
          .innerJoin('pictures as p', (join) => join.on((eb) => isReferredToBy(eb, 'p', 'link.picture_id')))
          .selectAll('p')
          .where(`link.${column}`, '=', id as never)
          .where('p.department', '=', department)
          .orderBy('link.main_photo', 'desc')
          .orderBy('p.date_created')
          .limit(1),
      ),
    )
    const entries = shown.map((department, index) => [department, photos[index]!.map((row) => new Picture(row))[0]])
    return Object.fromEntries(entries) as Partial<Record<(typeof shown)[number], Picture>>
  }

  private async inChunks<Row>(ids: readonly string[], read: (chunk: string[]) => Promise<Row[]>): Promise<Row[]> {
    const rows = []
    for (const chunk of chunkArray(ids)) rows.push(...(await read(chunk)))
    return rows
  }

  /** Photos with the things of one kind that they show, which go by the names of costume changes here. */
  private withThings(type: TagType) {
    const { Thing, Link, column } = linkOf(type)
    return this.db
      .selectFrom(`${Thing.table} as thing`)
      .innerJoin(`${Link.table} as link`, (join) => join.on((eb) => refersTo(eb, `link.${column}`, 'thing')))
      .innerJoin('pictures as p', (join) => join.on((eb) => isReferredToBy(eb, 'p', 'link.picture_id')))
      .select(COLUMNS)
  }

  private ofScene(sceneId: number) {
    return this.db
      .selectFrom('picture_scenes as scene')
      .innerJoin('pictures as p', (join) => join.on((eb) => isReferredToBy(eb, 'p', 'scene.picture_id')))
      .where('scene.scene_id', '=', sceneId)
  }

  private ofCharacter(epCharId: number) {
    return this.db
      .selectFrom('episodic_character_pictures as character')
      .innerJoin('pictures as p', (join) => join.on((eb) => isReferredToBy(eb, 'p', 'character.picture_id')))
      .where('character.episodic_character_id', '=', epCharId)
  }
}

function departmentOf(type: TagType): number {
  const { department } = TAG_KINDS[type] as { department?: DepartmentAbbrev }
  return getIdsFromDepartmentAbbrevs([department!])[0]!
}

const isOfKind = (filter?: PictureFilter) => sql<SqlBool>`p.fitting_research = ${getFittingResearchDbValue(filter)}`

/** No thing of these kinds is tagged in the photo `p`, wherever it was taken. */
export const hasNoTag = (types: readonly TagType[]): Expression<SqlBool> =>
  sql`(${sql.join(
    types.map(
      (type) => sql`not exists (
        select 1 from ${sql.table(TAG_KINDS[type].Link.table)} where picture_id in (p.id, cast(p.api_id as text)))`,
    ),
    sql` and `,
  )})`

interface SceneDetails {
  s: Tables['scenes']
  l: Tables['script_locations']
  prod: Tables['productions']
  e: Tables['episodics']
}

/** The scene that a photo shows, when there is one. */
function sceneDetails<DB extends SceneDetails, TB extends keyof DB>(eb: ExpressionBuilder<DB, TB>) {
  const scenes = eb as unknown as ExpressionBuilder<SceneDetails, keyof SceneDetails>
  return [
    sql.ref<number | null>('s.api_id').as('scene_api_id'),
    sql.ref<number | null>('s.shoot_time').as('shoot_time'),
    sql.ref<string | null>('s.script_day').as('script_day'),
    sql.ref<string | null>('s.name').as('scene_name'),
    sql.ref<string | null>('s.shoot_day').as('shoot_day'),
    sql.ref<number | null>('s.prod_id').as('scene_prod_id'),
    getSceneNumberSelect(scenes, 'e', 'prod', 's').as('scene_number'),
    getSceneEpisodeNumberSelect(scenes, 'e', 'prod', 's').as('scene_episode_number'),
    getIntExtSelect(scenes, 'l').as('int_ext'),
    sql.ref<string | null>('l.name').as('location'),
    sql.ref<string | null>('prod.episode_num').as('prod_episode_num'),
    sql.ref<string | null>('prod.prod_name').as('prod_name'),
    sql.ref<number | null>('prod.api_id').as('prod_api_id'),
  ] as const
}
