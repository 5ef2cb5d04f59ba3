import type { CharacterSceneLinks } from '../repositories/scenes'

/** A character in a scene. `api_id` is that of its row in the scene's production: a UUID while the server doesn't know it. */
export type SceneCharacter = Pick<
  CharacterSceneLinks,
  'episodic_character_id' | 'char_num' | 'first_name' | 'last_name' | 'is_primary'
> & { api_id: string | number | null }

export interface SceneRoutes {
  views: {
    /** `found`: what the search listed from which the scene was opened. */
    SceneView: { sceneId: number; isFiltered?: boolean; found?: readonly number[] }
  }
  forms: {
    EditSceneView: {
      sceneId: number
      cloneScene?: boolean
      scriptLocationId?: string | number | null
      scriptLocationName?: string | null
    }
  }
}
