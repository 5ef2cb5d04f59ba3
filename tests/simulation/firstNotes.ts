import type { Store } from '../../server/store'
import { typeOf } from '../../server/tables'
import type { Device } from './device'

/** Hair has its notes on scenes to itself: nobody else changes or deletes them. */
export const TYPED_NOTES = 'ha_scene_notes'
const TYPISTS = 2

/** The words with which people began the note on a scene. Nobody deletes any, so they must all be there in the end. */
export class FirstNotes {
  private readonly typists = new Map<number, Set<Device>>()
  private readonly words: { sceneId: number; word: string }[] = []
  /** What these have typed may be gone. */
  private readonly forgetful = new Set<Device>()

  /** A third one may have read one note of two, and so replace the other. */
  mayType(sceneId: number, device: Device): boolean {
    const typists = this.typists.get(sceneId) ?? new Set()
    if (typists.has(device) || typists.size === TYPISTS) return false
    this.typists.set(sceneId, typists.add(device))
    return true
  }

  add(sceneId: number, word: string) {
    this.words.push({ sceneId, word })
  }

  /** The device was wiped, or its user has lost the right to write. */
  forget(device: Device) {
    this.forgetful.add(device)
  }

  findLost(store: Store): string[] {
    const isSure = (device: Device) => !this.forgetful.has(device) && device.userIds.size === 1
    return this.words.flatMap(({ sceneId, word }) => {
      if (store.get(typeOf('Scenes'), sceneId)!.deleted || ![...this.typists.get(sceneId)!].every(isSure)) return []
      const notes = store.rows('HaSceneNotes').filter(({ scene_id }) => scene_id === sceneId)
      const [newest] = notes.sort((one, other) => (one.last_updated_time! < other.last_updated_time! ? 1 : -1))
      const text = String(newest?.h_note)
      return text.includes(word) ? [] : `the note on scene ${sceneId} begins without ${word}: ${text}`
    })
  }
}
