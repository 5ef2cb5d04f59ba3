import { createAction, createReducer, type Dispatch } from '@reduxjs/toolkit'
import type { AuthTokens, ServerUser } from '../server/authApi'

export interface UserState {
  /** The server's id of the signed-in user. */
  id: number | null
  username: string
  first_name: string
  last_name: string
  email: string
  phone: string
  /** The PIN or biometrics were accepted since the application started. Never stored. */
  pinVerified: boolean
  /** The server chosen in builds that are not for production. */
  envSelected: string
}

/** Never stored: the secure storage keeps the tokens between runs. */
interface TokenState {
  accessToken: string | null
  /** As the server gave it; without a zone it is UTC. */
  expiresOn: string | null
  refreshToken: string | null
  /** In a row. */
  failedRefreshAttempts: number
}

export interface AuthState {
  user: UserState
  tokens: TokenState
}

/** A command of the store: dispatch it, or call it with a dispatcher and a reader of the state. */
export type AuthCommand<Result> = (dispatch: Dispatch, getState: () => AuthState) => Promise<Result>

export const login = createAction('[Auth] LOGIN', (user: ServerUser, tokens: AuthTokens) => ({
  payload: { user, ...tokens },
}))
export const setTokens = createAction<AuthTokens>('[Auth] Set Tokens')
/** For tokens that looked valid and were refused: whether new ones end the row of failures is seen when they are used. */
export const replaceTokens = createAction<AuthTokens>('[Auth] Replace Tokens')
export const tokensAccepted = createAction('[Auth] Tokens Accepted')
export const refreshAttemptFailed = createAction('[Auth] Refresh Attempt Failed')
export const verifyPin = createAction('[Auth] Verify Pin')
export const environmentSelect = createAction('[Auth] ENVIRONMENT SELECTED', (envSelected: string) => ({
  payload: { envSelected },
}))
/** Dispatched by `logout` alone. */
export const loggedOut = createAction('[Auth] LOGOUT')

const nobody: UserState = {
  id: null,
  username: '',
  first_name: '',
  last_name: '',
  email: '',
  phone: '',
  pinVerified: false,
  envSelected: '',
}

export const userReducer = createReducer(nobody, (builder) =>
  builder
    .addCase(login, (state, { payload }) => {
      const { id, username, email, first_name, last_name, phone } = payload.user
      return { ...state, id, username, email, first_name, last_name, phone }
    })
    .addCase(verifyPin, (state) => ({ ...state, pinVerified: true }))
    .addCase(environmentSelect, (state, { payload }) => ({ ...state, ...payload }))
    // The next sign-in starts with the address.
    .addCase(loggedOut, ({ email }) => ({ ...nobody, email })),
)

const noTokens: TokenState = { accessToken: null, expiresOn: null, refreshToken: null, failedRefreshAttempts: 0 }

export const tokensReducer = createReducer(noTokens, (builder) =>
  builder
    .addCase(login, (_, { payload }) => held(payload))
    .addCase(setTokens, (_, { payload }) => held(payload))
    .addCase(replaceTokens, (state, { payload }) => ({ ...state, ...payload }))
    .addCase(tokensAccepted, (state) => ({ ...state, failedRefreshAttempts: 0 }))
    .addCase(refreshAttemptFailed, (state) => ({ ...state, failedRefreshAttempts: state.failedRefreshAttempts + 1 }))
    .addCase(loggedOut, () => noTokens),
)

function held({ accessToken, expiresOn, refreshToken }: AuthTokens): TokenState {
  return { accessToken, expiresOn, refreshToken, failedRefreshAttempts: 0 }
}
