import type { Store, Thing, Value } from './store'
import { typeOf } from './tables'

/** What is worn in scenes, and the changes and looks that it names. */
const WORN = [
  ['ChangeScenes', 'Changes'],
  ['HaChangeScenes', 'HaChanges'],
  ['MuChangeScenes', 'MuChanges'],
] as const

/**
 * What characters wear in scenes that they have left. No reference ties it to their being there, and a colleague may have
 * dressed them before knowing of it.
 */
export function listLeftBehind(store: Store): Thing[] {
  /** A character may have two rows in a production. */
  const placeOf = (sceneId: Value, charId: Value) =>
    `${sceneId} ${store.follow(typeOf('Characters'), charId)?.row.episodic_character_id ?? charId}`
  const placesOf = (cast: readonly Thing[]) => new Set(cast.map(({ row }) => placeOf(row.scene_id!, row.char_id!)))
  const cast = store.list(typeOf('CharScenes'))
  const present = placesOf(cast.filter(({ deleted }) => !deleted))
  const former = placesOf(cast.filter(({ deleted }) => deleted))
  return WORN.flatMap(([className, kind]) =>
    store.list(typeOf(className)).filter(({ row, deleted }) => {
      const look = !deleted && store.follow(typeOf(kind), row.change_id!)
      const place = look && placeOf(row.scene_id!, look.row.char_id!)
      return place && former.has(place) && !present.has(place)
    }),
  )
}
