import { Picture } from '../../../src/entities/pictures'
import { PropScene } from '../../../src/entities/departments/inventoryLinks'
import { Change } from '../../../src/entities/departments/looks'
import { EpisodicCharacterRepository } from '../../../src/repositories/characters/episodicCharacterRepository'
import { ChangeItemRepository } from '../../../src/repositories/inventory/changeItemRepository'
import { EpisodicItemRepository } from '../../../src/repositories/inventory/itemRepository'
import { EpisodicPropRepository } from '../../../src/repositories/inventory/propRepository'
import { PropSceneFormRepository } from '../../../src/repositories/inventory/propSceneFormRepository'
import { PropSceneRepository } from '../../../src/repositories/inventory/propSceneRepository'
import { SetPieceRepository } from '../../../src/repositories/inventory/setPieceRepository'
import { SetPieceSetRepository } from '../../../src/repositories/inventory/setPieceSetRepository'
import type { Random } from '../random'
import { pickAppearance } from './deeds'
import type { Moment, Writer } from './writer'

/** Of the table two rows, or one twice. */
async function pickIds(writer: Writer, table: string): Promise<string[]> {
  const rows = [await writer.pick(table), await writer.pick(table)]
  return rows.flatMap((row) => (row?.id as string) ?? [])
}

async function useProp(moment: Moment) {
  const { manager, userId, writer } = moment
  const [link, character] = (await pickAppearance(moment)) ?? []
  if (!link || !character) return
  const scene = { api_id: link.scene_id as number, prod_id: link.prod_id as number }
  const ids = await pickIds(writer, 'episodic_props')
  await new PropSceneRepository(manager).createPropSceneCharScenes(userId, link.char_id as string, scene, ids)
}

async function placeProps({ manager, userId, writer }: Moment) {
  const scene = await writer.pick('scenes')
  const place = scene && { api_id: scene.api_id as number, prod_id: scene.prod_id as number }
  if (place) await new PropSceneRepository(manager).createAll(userId, place, await pickIds(writer, 'episodic_props'))
}

async function takePropAway({ manager, showId, userId, writer }: Moment) {
  const use = await writer.pick('prop_scenes')
  if (use) await new PropSceneRepository(manager).destroy(showId, userId, new PropScene(use))
}

async function packChange({ manager, userId, writer }: Moment) {
  const change = await writer.pick('changes')
  const items = await pickIds(writer, 'episodic_items')
  if (change) await new ChangeItemRepository(manager).createAll(userId, new Change(change), items)
}

async function unpackChange({ manager, userId, writer }: Moment) {
  const link = await writer.pick('change_episodic_items')
  if (link) await new ChangeItemRepository(manager).destroy(link.id as string, userId)
}

async function furnish({ manager, showId, userId, writer }: Moment) {
  const set = await writer.pick('sets')
  const pieces = await pickIds(writer, 'set_pieces')
  if (set) await new SetPieceSetRepository(manager).createAll(userId, showId, set.api_id as number, pieces)
}

async function clearSet({ manager, random, userId, writer }: Moment) {
  const piece = await writer.pick('set_pieces')
  const sets = piece ? await new SetPieceSetRepository(manager).findBySetPieceId(piece.id as string) : []
  if (sets.length === 0) return
  const place = { setPieceId: piece!.id as string, setId: random.pick(sets).set_id! }
  await new SetPieceSetRepository(manager).destroyBySetPieceIdAndSetId({ userId, ...place })
}

async function fillCloset({ manager, random, userId, writer }: Moment) {
  const character = await writer.pick('episodic_characters')
  const owner = { episodic_character_id: (character?.api_id as number) ?? null }
  if (random.happens(0.5)) {
    await new EpisodicItemRepository(manager).updateAll(userId, await pickIds(writer, 'episodic_items'), owner)
  } else {
    await new EpisodicPropRepository(manager).updateAll(userId, await pickIds(writer, 'episodic_props'), owner)
  }
}

const chooseName = (random: Random) => ({ name: `new ${random.below(1e6)}` })

/** For new things photos may have been taken before they were saved. */
async function pickPhotos(writer: Writer) {
  const photo = await writer.pick('pictures')
  return photo ? [new Picture(photo)] : []
}

async function addItem({ manager, random, showId, userId, writer }: Moment) {
  const change = await writer.pick('changes')
  const photos = await pickPhotos(writer)
  const items = new EpisodicItemRepository(manager)
  if (change) await items.saveChangeEpItemForm(showId, userId, chooseName(random), new Change(change), photos)
}

async function addProp({ manager, random, showId, userId, writer }: Moment) {
  const scene = await writer.pick('scenes')
  if (!scene) return
  const sceneId = scene.api_id as number
  const [user] = await new EpisodicCharacterRepository(manager).getEpCharsInScene(sceneId)
  const notes = { prod_id: scene.prod_id as number, description: 'lit' }
  const photos = await pickPhotos(writer)
  const form = new PropSceneFormRepository(manager)
  await form.save(showId, userId, notes, chooseName(random), photos, sceneId, [user?.api_id ?? null])
}

async function addPiece({ manager, random, showId, userId, writer }: Moment) {
  const set = await writer.pick('sets')
  await new SetPieceRepository(manager).createOrUpdate({
    ...{ userId, episodicId: showId, setPiece: chooseName(random) },
    ...{ setIds: [(set?.api_id as number) ?? null], untaggedPictures: await pickPhotos(writer) },
  })
}

async function throwAway({ manager, userId, writer, random }: Moment) {
  const [table, things] = random.pick([
    ['episodic_items', new EpisodicItemRepository(manager)],
    ['episodic_props', new EpisodicPropRepository(manager)],
    ['set_pieces', new SetPieceRepository(manager)],
  ] as const)
  const thing = (await writer.pick(table)) as { id: string } | undefined
  if (!thing) return
  if (things instanceof SetPieceRepository) await things.destroyPlaced(thing, userId)
  else await things.destroy(userId, thing)
}

const DEEDS = [
  ...[packChange, unpackChange, useProp, placeProps, takePropAway, furnish, clearSet],
  ...[fillCloset, addItem, addProp, addPiece, throwAway],
]

/** What people do with costume items, props and set pieces. */
export const useInventory = (moment: Moment) => moment.random.pick(DEEDS)(moment)
