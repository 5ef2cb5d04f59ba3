import { createStack, type ScreensOf } from '../../kit/createStack'
import type { OnboardingRoutes, ShowRoutes } from '../../routes/shows'
import { SelectEpisodicScreen } from './SelectEpisodicScreen'
import { SelectProductionsScreen } from './SelectProductionsScreen'
import { SignOutScreen } from './SignOutScreen'
import { SwitchDepartmentsScreen } from './SwitchDepartmentsScreen'
import { SwitchEpisodicScreen } from './SwitchEpisodicScreen'
import { SwitchProductionsScreen } from './SwitchProductionsScreen'

export { EpisodicLoadingScreen } from './EpisodicLoadingScreen'
export { InitialSyncScreen } from './InitialSyncScreen'
export { SwitchEpisodesScreen } from './SwitchEpisodesScreen'

export const OnboardingStack = createStack<OnboardingRoutes>('SelectEpisodic', {
  SelectEpisodic: SelectEpisodicScreen,
  SelectProductions: SelectProductionsScreen,
})

export const showScreens: ScreensOf<ShowRoutes> = {
  home: { SwitchDepartments: SwitchDepartmentsScreen },
  forms: {
    SwitchEpisodic: SwitchEpisodicScreen,
    SwitchProductions: SwitchProductionsScreen,
    SignOut: SignOutScreen,
  },
}
