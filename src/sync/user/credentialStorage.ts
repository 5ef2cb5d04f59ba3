import { isStorageFull } from '../../platform/reporting/appErrors'
import { captureException } from '../../platform/reporting/errorReporting'
import { secureStorage } from '../../platform/storage/secureStorage'
import { outcomeOf } from '../outcome'
import type { AuthTokens } from '../server/authApi'

const TOKENS = 'Marlowen_tokens'
const PIN = 'Marlowen_pin'

/** What keeps the user signed in between runs, and the PIN that unlocks the application. They are stored nowhere else. */
export const credentialStorage = {
  async setTokens(tokens: AuthTokens): Promise<void> {
    try {
      await secureStorage.set(TOKENS, JSON.stringify(tokens))
    } catch (error) {
      // The store holds them until the application ends. The server no longer takes those from before.
      if (!isStorageFull(error)) throw error
      captureException(error)
    }
  },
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
