import type { Store, Thing, Value } from './store'
import { typeOf } from './tables'

/** What is worn in scenes, and the changes and looks that it names. */
const WORN = new Map([
  ['ChangeScenes', 'Changes'],
  ['HaChangeScenes', 'HaChanges'],
  ['MuChangeScenes', 'MuChanges'],
])

/** A character may have two rows in a production. */
const placeOf = (store: Store, sceneId: Value, charId: Value) =>
  `${sceneId} ${store.follow(typeOf('Characters'), charId)?.row.episodic_character_id ?? charId}`

/** Who is in which scene by these things. */
function placesOf(store: Store, things: readonly Thing[]): ReadonlySet<string | undefined> {
  const cast = things.filter(({ type }) => type.className === 'CharScenes')
  return new Set(cast.map(({ row }) => placeOf(store, row.scene_id!, row.char_id!)))
}

/** Who wears the thing in which scene, if it is worn. */
function placeOfWorn(store: Store, { type, row }: Thing): string | undefined {
  const kind = WORN.get(type.className)
  const look = kind && store.follow(typeOf(kind), row.change_id!)
  return look && placeOf(store, row.scene_id!, look.row.char_id!)
}

/**
 * What characters wear in scenes that they have left. No reference ties it to their being there, and a colleague may have
 * dressed them before knowing of it.
 */
export function listLeftBehind(store: Store): Thing[] {
  const things = ['CharScenes', ...WORN.keys()].flatMap((className) => store.list(typeOf(className)))
  const existing = things.filter(({ deleted }) => !deleted)
  const former = placesOf(store, things)
  const present = placesOf(store, existing)
  return existing.filter((thing) => {
    const place = placeOfWorn(store, thing)
    return former.has(place) && !present.has(place)
  })
}

/** Which of the things are worn by those who leave a scene with the deletions, though they may have come back since. */
export function listTakenAlong(store: Store, deletions: readonly Thing[], things: readonly Thing[]): Thing[] {
  const left = placesOf(store, deletions)
  return things.filter((thing) => left.has(placeOfWorn(store, thing)))
}
