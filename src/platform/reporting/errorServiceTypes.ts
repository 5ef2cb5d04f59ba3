export interface ReportedUser {
  id: string
  email?: string
  username?: string
}

/** Where unexpected failures are reported. Everything is sent in the background; without a key nothing is sent. */
export interface ErrorService {
  /** A text, or whatever was thrown, with data that belong to this report alone. */
  report(problem: string | { error: unknown }, extras: Record<string, unknown>): void
  /** Goes with every later report. */
  setUser(user: ReportedUser | null): void
  /** Traces each change of route of a navigation container. */
  watchNavigation(container: unknown): void
}
