import type { EntityManager } from '../../../src/database'
import { EpisodicCharacter } from '../../../src/entities/scenesAndCharacters'
import { Episodic } from '../../../src/entities/shows'
import type { SqlRow } from '../../../src/platform/storage/sqliteTypes'
import { CharSceneRepository, OWN_PRODUCTION } from '../../../src/repositories/characters/charSceneRepository'
import { DepartureRepository } from '../../../src/repositories/characters/departureRepository'
import { leaveOutKnown, NoteRepository } from '../../../src/repositories/notes'
import { LookRepository } from '../../../src/repositories/looks/lookRepository'
import { LookSceneRepository } from '../../../src/repositories/looks/lookSceneRepository'
import { CastRepository } from '../../../src/repositories/scenes/castRepository'
import { type LookDepartment, lookTablesOf } from '../../../src/repositories/sql/lookTables'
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

/** Somebody in a scene that is still there, by the row in the production. */
export async function pickAppearance({
  manager,
  writer,
}: Moment): Promise<[link: SqlRow, character: SqlRow] | undefined> {
  const link = await writer.pick('char_scenes', 'scene_id IN (SELECT api_id FROM scenes)')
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
  const typed = random.happens(0.5) ? `worn ${random.below(1e6)}` : undefined
  const readNotes = () =>
    readWearNotes(manager, department, link.scene_id as number, character.episodic_character_id as number)
  const former = await readNotes()
  await new LookSceneRepository(manager, department).save({
    ...{ prodId, charId, sceneId: link.scene_id as number, userId },
    existingChangeId: isNew ? null : random.pick(known).id,
    newChangeNum: isNew ? `${random.below(1e6)}` : '',
    description: typed,
  })
  const notes = await readNotes()
  // Those of a second link that nobody could see stand beside them.
  const lost = leaveOutKnown(String(typed ?? former ?? ''), String(notes ?? ''))
  if (lost) throw new Error(`The notes on what is worn are ${notes}, without ${lost}`)
}

/** As the scene shows them. */
async function readWearNotes(manager: EntityManager, department: LookDepartment, sceneId: number, epCharId: number) {
  const view = await new CastRepository(manager).getSceneViewPrincipalsData(sceneId)
  const shown = view.characters.find((character) => character.episodic_character_id === epCharId)
  const lists = { CM: view.csByCharacter, HA: view.haCsByCharacter, MU: view.muCsByCharacter }
  const worn = lists[department][shown!.char_id] as SqlRow | undefined
  return worn?.[lookTablesOf(department).description] ?? null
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

async function joinScenes({ manager, random, showId, userId, writer }: Moment) {
  const character = await writer.pick('episodic_characters')
  const scenes = [await writer.pick('scenes'), await writer.pick('scenes')]
  const show = await manager.findOne(Episodic, showId)
  const sceneIds = scenes.flatMap((scene) => (scene?.api_id as number) ?? [])
  const place = random.happens(0.5) ? OWN_PRODUCTION : (scenes[0]?.prod_id as number)
  if (!character || sceneIds.length === 0) return
  const cast = new CharSceneRepository(manager)
  await cast.assignCharactersToScenes(userId, sceneIds, new EpisodicCharacter(character), show!, place)
}

async function noteActor({ manager, random, showId, userId, writer }: Moment) {
  const actor = await writer.pick('episodic_actors')
  const notes = new NoteRepository(manager)
  const id = actor?.api_id as number
  const former = actor && ((await notes.getNewest('actor', id, ['CM'])).CM?.cm_note ?? '')
  const cm_note = `${former} ${random.below(1e6)}`.trim()
  if (actor) await notes.save('actor', 'CM', id, { episodic_id: showId, cm_note }, userId, former)
}

const DEEDS = [tagPhoto, tagPhoto, dress, dress, enterScene, joinScenes, leaveScene, noteActor]

/** What people do on the screens, through what the screens call. */
export const doSomething = (moment: Moment) => moment.random.pick(DEEDS)(moment)
