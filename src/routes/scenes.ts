import type { CharacterSceneLinks, SceneRecord } from '../repositories/scenes'

/** A character in a scene. `api_id` is that of its row in the scene's production: a UUID while the server doesn't know it. */
export type SceneCharacter = Pick<
  CharacterSceneLinks,
  'episodic_character_id' | 'char_num' | 'first_name' | 'last_name' | 'is_primary'
> & { api_id: string | number | null }

/** A scene as forms name it. */
export type NamedScene = Pick<SceneRecord, 'api_id' | 'prod_id' | 'scene_number' | 'intExt' | 'location' | 'omit'>

/** Without what doesn't belong among the parameters of a route, such as dates. */
export function nameScene({ api_id, prod_id, scene_number, intExt, location, omit }: NamedScene): NamedScene {
  return { api_id, prod_id, scene_number, intExt, location, omit }
}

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
