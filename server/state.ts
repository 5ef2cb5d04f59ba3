import { Clock } from './clock'
import type { PlannedAnswer } from './controls'
import type { PermissionErrorType } from './permissions'
import { Sessions } from './sessions'
import { Store } from './store'

export interface ServerOptions {
  /** Puts in the first rows. */
  fill?: (state: State) => void
  /** Each class of rows counts from here. */
  firstId?: number
  now?: () => number
  randomId?: () => string
  /** The Basic credential of the devices. Any will do unless one is given. */
  basicAuth?: string
  settings?: Partial<Settings>
  /** Opens the controls for tests under /test/. */
  withControls?: boolean
}

/** What may change while the server runs. */
export interface Settings {
  /** of an access token, in milliseconds */
  tokenLife: number
  /** the email address of the single sign-on's account */
  singleSignOn: string
  /** Replies list classes by type id, whatever their rows refer to. */
  byTypeId: boolean
  /** Changes of these classes are refused. */
  refuse: { classes: string[]; type: PermissionErrorType } | null
  /** These come with every reply to a sync as they are, also where no device can store them. */
  oddRows: { class: string; data: object[] }[]
  /** Further keys of the replies to syncs. */
  notices: { message?: { title: string; body: string }; latestVersion?: string; latestVersionMessage?: string }
}

export interface State {
  readonly clock: Clock
  readonly randomId: () => string
  readonly basicAuth: string | undefined
  readonly store: Store
  /** the photos that devices have sent, by id */
  readonly files: Map<number, Uint8Array>
  readonly sessions: Sessions
  /** of single sign-ons under way, by code */
  readonly challenges: Map<string, string>
  readonly settings: Settings
  /** for tests */
  readonly planned: PlannedAnswer[]
  readonly requests: { url: string; body: string }[]
}

export function createState(options: ServerOptions): State {
  const { fill, firstId, now = Date.now, randomId = () => crypto.randomUUID(), basicAuth } = options
  const clock = new Clock(now)
  const state: State = {
    clock,
    randomId,
    basicAuth,
    store: new Store(firstId),
    files: new Map(),
    sessions: new Sessions(clock, randomId),
    challenges: new Map(),
    settings: {
      tokenLife: 3_600_000,
      singleSignOn: '',
      byTypeId: false,
      refuse: null,
      oddRows: [],
      notices: {},
      ...options.settings,
    },
    planned: [],
    requests: [],
  }
  fill?.(state)
  return state
}
