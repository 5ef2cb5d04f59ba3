import { appConfig } from './appConfig'
import defaults from './buildSettings.json'

export type BuildSetting = keyof typeof defaults

const settings: Record<BuildSetting, string> = { ...defaults, ...appConfig.extra }

export const getSetting = (name: BuildSetting) => settings[name]

/** Until the next start. */
export function replaceSetting(name: BuildSetting, value: string) {
  settings[name] = value
}
