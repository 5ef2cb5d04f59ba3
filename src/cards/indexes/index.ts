export { IndexScreen, type IndexSection, keyOf } from './IndexScreen'
export { useIndexSearch } from './useIndexSearch'
export { useSections } from './useSections'
