export { SceneIndexScreen } from './SceneIndexScreen'
