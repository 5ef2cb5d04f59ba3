import type * as phones from './appConfig'

export const appConfig: typeof phones.appConfig = { name: 'Marlowen' }
