import { form, type ScreensOf } from '../../kit/createStack'
import type { SceneRoutes } from '../../routes/scenes'
import { EditSceneScreen } from './EditSceneScreen'
import { SceneViewScreen } from './view/SceneViewScreen'

export { SceneIndexScreen } from './SceneIndexScreen'

export const sceneScreens: ScreensOf<SceneRoutes> = {
  views: { SceneView: SceneViewScreen },
  forms: { EditSceneView: form(EditSceneScreen) },
}
