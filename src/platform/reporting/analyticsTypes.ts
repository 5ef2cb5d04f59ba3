type Facts = Record<string, unknown>

export interface Analytics {
  /** Once the navigation is ready. The first session names nobody. */
  start(): void
  startSession(visitorId: string, accountId: string, visitor: Facts, account: Facts): void
  /** Counts that something was done. */
  track(event: string): void
}
