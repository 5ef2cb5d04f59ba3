import type { Analytics } from './analyticsTypes'

/** The sessions that tests would have started. */
export const sessions: Parameters<Analytics['startSession']>[] = []

export const analytics: Analytics = {
  start: () => {},
  startSession: (...session) => void sessions.push(session),
  track: () => {},
}
