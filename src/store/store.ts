import { bindActionCreators, configureStore, type UnknownAction } from '@reduxjs/toolkit'
import { type PersistorOptions, persistStore } from 'redux-persist'
import type { StoreCommands } from '../sync/syncTypes'
import {
  checkIfUpdateAvailable,
  openAuthenticationErrorModal,
  openConnectionErrorModal,
  openEpisodicAccessErrorModal,
  openPhotoSyncErrorModal,
  openPreviousSyncOngoingErrorModal,
  openServerNoticesModal,
  openSyncErrorModal,
} from './commands/dialogs'
import { markEpisodicSynced } from './lists/episodics'
import { hydrateEpisodicData, hydrateStoreFromDb } from './commands/hydration'
import { asUnasked, type Unasked } from './rootModal'
import { rootReducer } from './rootReducer'
import type { AppDispatch, Command } from './types'

/** What the sync calls of the store. */
const commands = {} as StoreCommands

export const store = configureStore({
  reducer: rootReducer,
  middleware: (getDefaultMiddleware) =>
    getDefaultMiddleware({ thunk: { extraArgument: commands }, immutableCheck: false, serializableCheck: false }),
})

/** What the sync does comes by itself, and so do its dialogs. */
const dispatchUnasked =
  (unasked: Unasked) =>
  (action: UnknownAction | Command<unknown>): unknown =>
    typeof action === 'function'
      ? store.dispatch((_, getState, extra) => action(dispatchUnasked(unasked) as AppDispatch, getState, extra))
      : store.dispatch(asUnasked(action, unasked))

const bind = (unasked: Unasked, creators: object) =>
  bindActionCreators(creators as never, dispatchUnasked(unasked) as AppDispatch) as object

Object.assign(
  commands,
  bind('once', { hydrateEpisodicData, hydrateStoreFromDb, markEpisodicSynced, openServerNoticesModal }),
  bind('repeated', {
    checkIfUpdateAvailable,
    openAuthenticationErrorModal,
    openConnectionErrorModal,
    openEpisodicAccessErrorModal,
    openPhotoSyncErrorModal,
    openPreviousSyncOngoingErrorModal,
    openSyncErrorModal,
  }),
)

/** It reads when it is told to: until the database is free, another tab may change what is stored. */
export const persistor = persistStore(store, { manualPersist: true } as PersistorOptions)
