import { logOutAtOnce, logOutCount } from './authCommands'
import type { StoreCommands, SyncCommand, SyncDispatch, SyncState } from '../syncTypes'

/** Work in the background for the user who is signed in. After a log-out it must change and show nothing more. */
export interface UserRun {
  userId: number
  getState: () => SyncState
  /** This and the commands fail after a log-out. */
  dispatch: SyncDispatch
  commands: StoreCommands
  isOver: () => boolean
  /** Signs out whoever is signed in by now. When it fails the user is still there, and must hear of it. */
  logOut: () => Promise<void>
}

/** A command that ends quietly when the user logs out, and with `onFailure` when something else goes wrong. */
export function runForUser(
  work: (run: UserRun) => Promise<void>,
  onFailure: (error: unknown, run: UserRun) => void,
): SyncCommand {
  return async (dispatch, getState, commands) => {
    const logOuts = logOutCount()
    const isOver = () => logOutCount() !== logOuts
    function untilLogOut<F extends (...args: never[]) => unknown>(call: F): F {
      return ((...args) => {
        if (isOver()) throw new Error('The user has logged out')
        return call(...args)
      }) as F
    }

    const run: UserRun = {
      userId: getState().user.id!,
      dispatch: untilLogOut(dispatch),
      getState,
      commands: Object.fromEntries(
        Object.entries(commands).map(([name, command]) => [name, untilLogOut(command)]),
      ) as unknown as StoreCommands,
      isOver,
      logOut: async () => {
        const [refusal] = await dispatch(logOutAtOnce())
        if (refusal) throw refusal
      },
    }
    try {
      await work(run)
    } catch (error) {
      if (!isOver()) onFailure(error, run)
    }
  }
}
