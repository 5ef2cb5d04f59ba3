import { appConfig } from './appConfig'
import defaults from './buildSettings.json'

type BuildSetting = keyof typeof defaults

const settings: Record<BuildSetting, string> = { ...defaults, ...appConfig.extra }

export const getSetting = (name: BuildSetting) => settings[name]

/** Other builds are for tests, and can choose their server. */
export const isForUsers = () => (getSetting('APP_BUILD') || 'PROD') === 'PROD'

/** Until the next start. */
export function replaceSetting(name: BuildSetting, value: string) {
  settings[name] = value
}

const servers: [host: BuildSetting, label: string][] = [
  ['PRODUCTION_SERVER', 'PRODUCTION'],
  ['PRODUCT_SITE', 'PRODUCTION'],
  ['DEVELOPMENT_SERVER', 'DEVELOPMENT'],
  ['STAGING_SERVER', 'STAGE'],
]

/** What kind of server is in use. */
export function getServerLabel(): string {
  const url = getSetting('AUTH_URL')
  const server = servers.find(([host]) => getSetting(host) && url.startsWith(`https://${getSetting(host)}`))
  return server?.[1] ?? 'LOCAL'
}
