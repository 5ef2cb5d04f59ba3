export { HomeScreen } from './HomeScreen'
export { ResetSearchProgress } from './ResetSearchProgress'
