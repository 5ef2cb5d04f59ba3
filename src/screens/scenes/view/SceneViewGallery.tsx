import { ZelText } from '../../../kit'
import type { SceneRecord } from '../../../repositories/scenes'

export function SceneViewGallery({ scene }: { scene: SceneRecord }) {
  return <ZelText>{scene.scene_number}</ZelText>
}
