import { createBottomTabNavigator } from '@react-navigation/bottom-tabs'
import { useNavigationState } from '@react-navigation/native'
import type { ReactNode } from 'react'
import { t } from '../text/i18n'
import type { TabRoutes } from '../routes'
import { isTraditionalEpisodic } from '../repositories/sql/characterNumbers'
import { HelpScreen } from '../screens/settings'
import { SwitchEpisodesScreen } from '../screens/shows'
import { useSelectedEpisodic } from '../store/accessors'
import { BottomTabBar } from './BottomTabBar'
import { tabStacks } from './tabStacks'

const Tabs = createBottomTabNavigator<TabRoutes>()

export function BottomTabs() {
  const hasEpisodes = isTraditionalEpisodic(useSelectedEpisodic())
  return (
    <Tabs.Navigator
      initialRouteName="Home"
      screenOptions={{ headerShown: false }}
      tabBar={(props) => <BottomTabBar {...props} />}
      screenLayout={({ route, children }) => <WhileSelected tab={route.key}>{children}</WhileSelected>}
    >
      <Tabs.Screen name="Home" component={tabStacks.Home} options={{ title: t('bottomTabs.home') }} />
      <Tabs.Screen name="Scenes" component={tabStacks.Scenes} options={{ title: t('bottomTabs.scenes') }} />
      {hasEpisodes ? (
        <Tabs.Screen name="Episodes" component={SwitchEpisodesScreen} options={{ title: t('bottomTabs.episodes') }} />
      ) : (
        <Tabs.Screen name="Help" component={HelpScreen} options={{ title: t('bottomTabs.help') }} />
      )}
      <Tabs.Screen name="Search" component={tabStacks.Search} options={{ title: t('bottomTabs.search') }} />
    </Tabs.Navigator>
  )
}

/**
 * Mounts a tab only while it is selected, so that the screens that were open there before don't come back. While a form
 * covers the tab, the tab stays mounted.
 */
function WhileSelected({ tab, children }: { tab: string; children: ReactNode }) {
  return useNavigationState(({ routes, index }) => routes[index]!.key === tab) && children
}
