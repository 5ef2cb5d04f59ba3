import type { OnboardingRoutes } from '../../kit/routes'
import { createStack } from '../../kit/createStack'
import { SelectEpisodicScreen } from './SelectEpisodicScreen'
import { SelectProductionsScreen } from './SelectProductionsScreen'

export { EpisodicLoadingScreen } from './EpisodicLoadingScreen'
export { InitialSyncScreen } from './InitialSyncScreen'
export { SignOutScreen } from './SignOutScreen'
export { SwitchDepartmentsScreen } from './SwitchDepartmentsScreen'
export { SwitchEpisodesScreen } from './SwitchEpisodesScreen'
export { SwitchEpisodicScreen } from './SwitchEpisodicScreen'
export { SwitchProductionsScreen } from './SwitchProductionsScreen'

export const OnboardingStack = createStack<OnboardingRoutes>('SelectEpisodic', {
  SelectEpisodic: SelectEpisodicScreen,
  SelectProductions: SelectProductionsScreen,
})
