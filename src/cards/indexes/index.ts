export { IndexScreen, type IndexSection } from './IndexScreen'
export { MOST_HITS, useIndexSearch } from './useIndexSearch'
