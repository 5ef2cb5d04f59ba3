export { IndexScreen, type IndexSection } from './IndexScreen'
export { useIndexSearch } from './useIndexSearch'
