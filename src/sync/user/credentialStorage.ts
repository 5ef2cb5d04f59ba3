import { secureStorage } from '../../platform/storage/secureStorage'
import { outcomeOf } from '../outcome'
import type { AuthTokens } from '../server/authApi'

const TOKENS = 'Marlowen_tokens'
const PIN = 'Marlowen_pin'

/** What keeps the user signed in between runs, and the PIN that unlocks the application. They are stored nowhere else. */
export const credentialStorage = {
  setTokens: (tokens: AuthTokens) => secureStorage.set(TOKENS, JSON.stringify(tokens)),
  async getTokens(): Promise<AuthTokens | null> {
    const stored = await secureStorage.get(TOKENS)
    try {
      return stored === null ? null : JSON.parse(stored)
    } catch {
      // The parser's own message quotes the text, and errors are reported.
      throw new SyntaxError("The stored tokens can't be read")
    }
  },
  removeTokens: () => secureStorage.remove(TOKENS),

  // These never fail: see `Outcome`.
  setPin: (pin: string) => outcomeOf(secureStorage.set(PIN, pin)),
  getPin: () => outcomeOf(secureStorage.get(PIN)),
  removePin: () => outcomeOf(secureStorage.remove(PIN)),
}
