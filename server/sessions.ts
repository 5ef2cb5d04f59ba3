import type { Clock } from './clock'

/** A device may have lost the reply with its new tokens: the former refresh token serves a little longer. */
const FORMER_TOKEN_LIFE = 10_000
const NEVER = 8.64e15

export interface Session {
  readonly userId: number
  readonly accessToken: string
  readonly refreshToken: string
  /** the refresh token of the sign-in; missing in the session that it belongs to */
  readonly firstToken?: string
  accessUntil: number
  refreshUntil: number
  /** The device tells its id with each sync. Renewed sessions share this, for a device may still use former tokens. */
  readonly device: { id: string }
}

const signInOf = ({ firstToken, refreshToken }: Session) => firstToken ?? refreshToken

/** Who has signed in. */
export class Sessions {
  list: Session[] = []

  constructor(
    private readonly clock: Clock,
    private readonly randomId: () => string,
  ) {}

  /** `former` is the session that is being renewed. */
  open(userId: number, life: number, former?: Session): Session {
    const now = this.clock.now()
    const session: Session = {
      userId,
      accessToken: this.randomId(),
      refreshToken: this.randomId(),
      accessUntil: now + life,
      refreshUntil: NEVER,
      device: former?.device ?? { id: '' },
      firstToken: former && signInOf(former),
    }
    this.list = this.list.filter(({ accessUntil, refreshUntil }) => Math.max(accessUntil, refreshUntil) > now)
    this.list.push(session)
    return session
  }

  find(accessToken: string | undefined): Session | undefined {
    return this.list.find((session) => session.accessToken === accessToken && session.accessUntil > this.clock.now())
  }

  renew(refreshToken: string, userId: number, life: number): Session | undefined {
    const now = this.clock.now()
    const session = this.list.find((other) => other.refreshToken === refreshToken && other.refreshUntil > now)
    if (session?.userId !== userId) return undefined
    session.refreshUntil = Math.min(session.refreshUntil, now + FORMER_TOKEN_LIFE)
    return this.open(userId, life, session)
  }

  /** Signs out: former tokens of the device end too. */
  close(refreshToken: string | undefined) {
    const last = this.list.find((session) => session.refreshToken === refreshToken)
    if (last) this.list = this.list.filter((session) => signInOf(session) !== signInOf(last))
  }

  /** Access tokens are due at once; without `refresh` their devices can still get new ones. */
  expire(refresh: boolean) {
    for (const session of this.list) {
      session.accessUntil = 0
      if (refresh) session.refreshUntil = 0
    }
  }
}
