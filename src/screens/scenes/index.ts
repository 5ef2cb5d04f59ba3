export { EditSceneScreen } from './EditSceneScreen'
export { SceneIndexScreen } from './SceneIndexScreen'
export { SceneViewScreen } from './view/SceneViewScreen'
