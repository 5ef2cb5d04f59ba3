import { createStack } from '../kit/createStack'
import type { HomeRoutes, ScenesRoutes, SearchRoutes } from '../routes'
import { HomeScreen } from '../screens/home'
import { SceneIndexScreen } from '../screens/scenes'
import { SearchScreen } from '../screens/search'
import { home, views } from './subjects'

const SearchStack = createStack<SearchRoutes>('Home', { Home: SearchScreen, ...views })

export const tabStacks = {
  Home: createStack<HomeRoutes>('HomeScreenNew', { HomeScreenNew: HomeScreen, Search: SearchStack, ...home, ...views }),
  Scenes: createStack<ScenesRoutes>('Home', { Home: SceneIndexScreen, ...views }),
  Search: SearchStack,
}
