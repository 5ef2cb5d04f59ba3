import type { CameraParams } from '../../routes/pictures'
import type { SceneCharacter } from '../../routes/scenes'
import type { PropInScene, SceneRecord } from '../../repositories/scenes'
import { characterTagOf, sceneTagOf } from '../pictureTags'

type Prop = PropInScene['episodicProp']

/** The parameters for taking photos of a prop in a scene. The photos get tags for the prop, the scene and the character. */
export const propCameraOf = ({ id, api_id, name }: Prop, scene: SceneRecord, char: SceneCharacter): CameraParams => ({
  onlyOne: false,
  department: 'PR',
  tags: [{ type: 'episodic_prop', id, api_id, title: name }, sceneTagOf(scene), characterTagOf(char)],
})
