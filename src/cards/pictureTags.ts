import type { SceneCharacter } from '../kit/routes'
import type { PictureTag } from '../repositories/pictures'
import type { SceneRecord } from '../repositories/scenes'
import { getSceneTag } from '../text/sceneTexts'

// What photos are tagged with that are taken from the view of a scene.

export const sceneTagOf = ({ api_id, scene_number }: SceneRecord): PictureTag => ({
  type: 'scene',
  api_id,
  title: getSceneTag(scene_number),
})

export const characterTagOf = ({ episodic_character_id, first_name, char_num }: SceneCharacter): PictureTag => ({
  type: 'character',
  api_id: episodic_character_id,
  title: first_name,
  char_num,
})
