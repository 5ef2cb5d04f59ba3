import { AuthRequest } from 'expo-auth-session'
import { maybeCompleteAuthSession } from 'expo-web-browser'
import { getSetting } from '../buildSettings'

// In the browser the sign-on's window ends on this very page, which tells the first one how it went and is closed by it.
maybeCompleteAuthSession()

/** The user has closed the sign-on's page. */
export class SignOnClosed extends Error {
  override name = 'SignOnClosed'
}

interface Authorization {
  code: string
  codeVerifier: string
}

export const singleSignOn = {
  /** Opens the page of the single sign-on. Our server exchanges what it gives for tokens. */
  async authorize(): Promise<Authorization> {
    const request = new AuthRequest({
      clientId: 'Mlw',
      redirectUri: getSetting('TAVRIN_ID_REDIRECT_URL'),
      scopes: ['openid', 'profile'],
    })
    const authorizationEndpoint = getSetting('TAVRIN_ID_AUTHORIZATION_ENDPOINT')
    const answer = await request.promptAsync({ authorizationEndpoint })
    if (answer.type === 'success') return { code: answer.params.code!, codeVerifier: request.codeVerifier! }
    throw (answer.type === 'error' && answer.error) || new SignOnClosed('The single sign-on was closed')
  },
}
