import { sql } from 'kysely'
import { Picture } from '../../entities/pictures'
import { getManager } from '../../database'
import {
  getFittingResearchDbValue,
  getPictureFileNamesForUserId,
  getWatermarkingFileName,
  type PictureFilter,
} from '../../repositories/pictures'

interface PictureScope {
  episodicId: number
  /** The user sees the show's photos watermarked: then the copies made for the user count, not the plain files. */
  watermarked: boolean
  userId: number
}

/** The photos of a show whose files the server has and this device lacks, in the order of their server ids. */
export async function getPicturesToDownload({ episodicId, watermarked, userId }: PictureScope): Promise<Picture[]> {
  const { db } = await getManager()
  const rows = await db
    .selectFrom('pictures as p')
    .leftJoin('productions as prod', 'prod.api_id', 'p.prod_id')
    .selectAll('p')
    .where((eb) => eb.or([eb('p.episodic_id', '=', episodicId), eb('prod.episodic_id', '=', episodicId)]))
    .where('p.needs_upload', '=', 0)
    .where('p.api_id', 'is not', null)
    .where((eb) => eb.or([eb('p.upload', '=', 0), eb('p.upload', 'is', null)]))
    .$if(!watermarked, (query) => query.where('p.downloaded', '=', 0))
    .orderBy('p.api_id')
    .execute()
  const here = new Set(watermarked ? await getPictureFileNamesForUserId(userId) : [])
  return rows
    .filter((row) => !here.has(getWatermarkingFileName(row.file_name!, 400, userId)))
    .map((row) => new Picture(row))
}

export async function getPicturesToDownloadCount(scope: PictureScope): Promise<number> {
  return (await getPicturesToDownload(scope)).length
}

/**
 * The user's photos of all shows whose files the server lacks: like the change set, they all go up with any sync. Without a
 * filter both kinds count.
 */
export async function getPicturesToUpload(userId: number, filter?: PictureFilter): Promise<Picture[]> {
  const { db } = await getManager()
  const rows = await db
    .selectFrom('pictures')
    .selectAll()
    .where('upload', '=', 1)
    .where(
      sql`ifnull((SELECT user_id FROM upload_owners WHERE picture_id = pictures.id), last_updated_user)`,
      '=',
      userId,
    )
    .$if(filter !== undefined, (query) => query.where('fitting_research', '=', getFittingResearchDbValue(filter)))
    .execute()
  return rows.map((row) => new Picture(row))
}

export async function getPicturesToUploadCount(userId: number): Promise<number> {
  return (await getPicturesToUpload(userId)).length
}
