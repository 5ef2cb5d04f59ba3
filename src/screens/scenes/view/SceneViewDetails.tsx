import { ZelText } from '../../../kit'
import type { SceneRecord } from '../../../repositories/scenes'

export function SceneViewDetails({ scene }: { scene: SceneRecord }) {
  return <ZelText>{scene.description}</ZelText>
}
