import { createNativeStackNavigator } from '@react-navigation/native-stack'
import type { RootRoutes, SwitchRoutes } from '../routes'
import { EpisodicLoadingScreen, InitialSyncScreen, OnboardingStack } from '../screens/shows'
import { AuthStack } from '../screens/signIn'
import { useLoadingEpisodic, useSelectedEpisodic, useUserId, useUserPinVerified } from '../store/accessors'
import { usePermission } from '../store/rights'
import { MainStack } from './MainStack'

// The store decides which of these navigators is mounted. To log out, for example, a screen only changes the store.

const Root = createNativeStackNavigator<RootRoutes>()

export function RootStack() {
  return (
    <Root.Navigator screenOptions={{ headerShown: false }}>
      {useUserPinVerified() ? (
        <Root.Screen name="Main" component={SwitchStack} />
      ) : (
        <Root.Screen name="Auth" component={AuthStack} />
      )}
    </Root.Navigator>
  )
}

const Switch = createNativeStackNavigator<SwitchRoutes>()

function SwitchStack() {
  const episodic = useSelectedEpisodic()
  const permission = usePermission()
  const isLoading = useLoadingEpisodic()
  const hasUser = useUserId() !== null
  if (isLoading || !hasUser) return <EpisodicLoadingScreen />

  const isChosen = episodic !== undefined && episodic.api_id === permission.episodic_id
  return (
    <Switch.Navigator screenOptions={{ headerShown: false }}>
      {!isChosen ? (
        <Switch.Screen name="Onboarding" component={OnboardingStack} />
      ) : episodic.synced ? (
        <Switch.Screen name="MainStack" component={MainStack} />
      ) : (
        <Switch.Screen name="InitialSync" component={InitialSyncScreen} />
      )}
    </Switch.Navigator>
  )
}
