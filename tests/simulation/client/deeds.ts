import type { SqlRow } from '../../../src/platform/storage/sqliteTypes'
import { CharSceneRepository } from '../../../src/repositories/characters/charSceneRepository'
import { DepartureRepository } from '../../../src/repositories/characters/departureRepository'
import { PropSceneRepository } from '../../../src/repositories/inventory/propSceneRepository'
import { LookRepository } from '../../../src/repositories/looks/lookRepository'
import { LookSceneRepository } from '../../../src/repositories/looks/lookSceneRepository'
import { type PictureTag, TaggingRepository } from '../../../src/repositories/pictures'
import { TAG_KINDS, TAG_TYPES } from '../../../src/repositories/pictures/tagKinds'
import type { Moment } from './writer'

const DEPARTMENTS = ['CM', 'HA', 'MU'] as const

/** One or two things that a photo may show. */
export async function chooseTags({ random, writer }: Moment): Promise<PictureTag[]> {
  const tags: PictureTag[] = []
  for (const type of random.sample(TAG_TYPES, 2)) {
    const thing = await writer.pick(TAG_KINDS[type].Thing.table)
    const ids = thing && { id: thing.id as string | null, api_id: thing.api_id as number | null }
    if (ids) tags.push({ type, ...ids, main_photo: Number(random.happens(0.5)) })
  }
  return tags
}

/** The screen may have been open for a while: what it knows of the tags is then handed over. */
async function tagPhoto(moment: Moment) {
  const { manager, random, userId, writer } = moment
  const picture = await writer.pick('pictures')
  if (!picture) return
  const tagging = new TaggingRepository(manager)
  const known = await tagging.getPictureTags(picture.id as string)
  const kept = known.filter(() => random.happens(0.7))
  const tags = [...kept, ...(await chooseTags(moment))]
  const formerTags = random.happens(0.5) ? known : undefined
  await tagging.updatePictureTags({ userId, picture: { id: picture.id as string }, tags, formerTags })
}

/** Somebody in a scene, by the row in the production. */
async function pickAppearance({ manager, writer }: Moment): Promise<[link: SqlRow, character: SqlRow] | undefined> {
  const link = await writer.pick('char_scenes')
  const [character] = link
    ? await manager.query('SELECT * FROM characters WHERE ? IN (id, CAST(api_id AS TEXT))', [link.char_id!])
    : []
  return character && [link!, character]
}

async function dress(moment: Moment) {
  const { manager, random, userId } = moment
  const [link, character] = (await pickAppearance(moment)) ?? []
  if (!link || !character?.api_id) return
  const department = random.pick(DEPARTMENTS)
  const charId = character.api_id as number
  const prodId = character.prod_id as number
  const known = await new LookRepository(manager, department).getByCharIdAndProdIds(charId, [prodId])
  const isNew = known.length === 0 || random.happens(0.3)
  await new LookSceneRepository(manager, department).save({
    ...{ prodId, charId, sceneId: link.scene_id as number, userId },
    existingChangeId: isNew ? null : random.pick(known).id,
    newChangeNum: isNew ? `${random.below(1e6)}` : '',
    description: `worn ${random.below(1e6)}`,
  })
}

async function leaveScene(moment: Moment) {
  const [link] = (await pickAppearance(moment)) ?? []
  if (!link) return
  const scene = { api_id: link.scene_id as number, char_id: link.char_id as string }
  await new DepartureRepository(moment.manager).leaveScene(moment.userId, scene, { episodic_id: moment.showId })
}

async function enterScene({ manager, userId, writer }: Moment) {
  const character = await writer.pick('characters')
  const scene = await writer.pick('scenes')
  if (!character || !scene) return
  const ids = [character.episodic_character_id as number]
  const cast = new CharSceneRepository(manager)
  await cast.assignScenesToCharacters(userId, ids, scene.api_id as number, scene.prod_id as number)
}

async function useProp(moment: Moment) {
  const { manager, userId, writer } = moment
  const [link, character] = (await pickAppearance(moment)) ?? []
  const prop = await writer.pick('episodic_props')
  if (!link || !character || !prop) return
  const scene = { api_id: link.scene_id as number, prod_id: link.prod_id as number }
  await new PropSceneRepository(manager).createPropSceneCharScenes(userId, link.char_id as string, scene, [
    prop.id as string,
  ])
}

const DEEDS = [tagPhoto, tagPhoto, dress, dress, enterScene, leaveScene, useProp]

/** What people do on the screens, through what the screens call. */
export const doSomething = (moment: Moment) => moment.random.pick(DEEDS)(moment)
