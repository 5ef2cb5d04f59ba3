export type OnboardingRoutes = {
  SelectEpisodic: undefined
  SelectProductions: { episodicId: number }
}

export interface ShowRoutes {
  home: {
    SwitchDepartments: undefined
  }
  forms: {
    SwitchEpisodic: undefined
    SwitchProductions: { episodicId: number }
    SignOut: undefined
  }
}
