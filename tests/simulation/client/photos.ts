import { Picture } from '../../../src/entities/pictures'
import { files, fileSystem } from '../../../src/platform/storage/fileSystem.node'
import { testImage } from '../../../src/platform/device/images.node'
import type { SqlRow } from '../../../src/platform/storage/sqliteTypes'
import {
  getFilePathNoWatermarking,
  pictures,
  savePictureToApp,
  TaggingRepository,
} from '../../../src/repositories/pictures'
import type { Random } from '../random'
import { chooseTags } from './deeds'
import type { Writer } from './writer'

type Write = (work: (writer: Writer) => Promise<unknown>) => Promise<void>

const SIZES = [400, 800] as const

const imageOf = (shot: string) => testImage({ width: 1600, height: 1200, format: 'JPEG', content: shot })

async function store(shot: string, keepFullSize: boolean): Promise<string> {
  const uri = `${fileSystem.cache}/${shot}.jpg`
  await fileSystem.write(uri, imageOf(shot))
  return savePictureToApp({ uri, extension: 'jpg' }, keepFullSize)
}

/** The device may have been wiped since. */
const isHere = (fileName: string) => SIZES.every((size) => files.has(getFilePathNoWatermarking(fileName, size)))

const namesHere = () =>
  [...files.keys()].flatMap((path) => /\/800__(.*)$/.exec(path)?.slice(1) ?? []).map((name) => `'${name}'`)

/** Stores a photo with one or two tags. */
export async function takePhoto(write: Write, random: Random, shot: string, keepFullSize: boolean): Promise<void> {
  const fileName = await store(shot, keepFullSize)
  await write(async (writer) => {
    if (!isHere(fileName)) return
    await writer.record(async (moment) => {
      const { manager, userId, showId } = moment
      const tags = await chooseTags(moment)
      const department = random.pick(['CM', 'HA', 'MU'] as const)
      const photo = { fileNames: [fileName], tags, userId, episodicId: showId, department }
      await new TaggingRepository(manager).createPicturesWithTags(photo)
    }, shot)
  })
}

/** Draws on a photo whose file is here, in place or on a copy with a new name. */
export async function drawOnPhoto(write: Write, random: Random, shot: string, keepFullSize: boolean): Promise<void> {
  let picture: SqlRow | undefined
  const inPlace = random.happens(0.7)
  const copy = inPlace ? undefined : await store(shot, keepFullSize)
  await write(async (writer) => {
    if (copy && !isHere(copy)) return
    picture = await writer.pick('pictures', `file_name IN (${namesHere()})`)
    if (picture)
      await writer.change('pictures', picture.id!, { upload: 1, ...(copy && { file_name: copy }) }, copy && shot)
  })
  if (!picture) return
  if (copy) return pictures.unlink(new Picture(picture), null)
  // The row is marked before and after: no download may replace the drawing, no upload of the former file settle it.
  await write(async (writer) => {
    const photo = await writer.pick('pictures', `id = '${picture!.id}'`)
    if (!photo || photo.file_name !== picture!.file_name) return
    const pathOf = (size?: (typeof SIZES)[number]) => getFilePathNoWatermarking(photo.file_name as string, size)
    for (const size of SIZES) files.set(pathOf(size), imageOf(shot))
    if (keepFullSize) files.set(pathOf(), imageOf(shot))
    else files.delete(pathOf())
    await writer.change('pictures', photo.id!, { upload: 1 }, shot)
  })
}

export async function deletePhoto(write: Write, userId: number): Promise<void> {
  let picture: SqlRow | undefined
  await write(async (writer) => {
    picture = await writer.pick('pictures')
    if (!picture) return
    const { id, api_id } = new Picture(picture)
    await writer.record(async ({ manager }) => {
      const tagging = new TaggingRepository(manager)
      await tagging.updatePictureTags({ userId, picture: { id }, tags: [] })
      await tagging.destroyPicture(userId, { id, api_id })
    })
  })
  if (picture) await pictures.unlink(new Picture(picture), userId)
}
