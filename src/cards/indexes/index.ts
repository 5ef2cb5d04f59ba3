export { IndexScreen, type IndexSection, keyOf } from './IndexScreen'
export { useIndexSearch } from './useIndexSearch'
