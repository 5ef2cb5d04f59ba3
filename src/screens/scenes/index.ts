export { SceneIndexScreen } from './SceneIndexScreen'
export { SceneViewScreen } from './view/SceneViewScreen'
