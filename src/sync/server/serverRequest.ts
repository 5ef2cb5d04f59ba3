import { getSetting } from '../../platform/buildSettings'

/** The server is one script: the key `r` names the route. Values of the query are numbers or fixed texts. */
export function serverUrl(route: string, query: Readonly<Record<string, number | string>> = {}): string {
  const rest = Object.entries(query).map(([key, value]) => `&${key}=${value}`)
  return `${getSetting('AUTH_URL')}?r=${route}${rest.join('')}`
}

export const basicAuthorization = () => ({ Authorization: `Basic ${getSetting('BASIC_AUTH')}` })
export const bearerAuthorization = (accessToken: string) => ({ Authorization: `Bearer ${accessToken}` })
export const jsonHeaders = { Accept: 'application/json', 'Content-Type': 'application/json' }
