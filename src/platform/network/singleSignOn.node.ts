import type * as phones from './singleSignOn'

export const singleSignOn: typeof phones.singleSignOn = {
  authorize: async () => ({ code: 'code', codeVerifier: 'verifier' }),
}
