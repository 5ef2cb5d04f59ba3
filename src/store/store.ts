import { bindActionCreators, configureStore } from '@reduxjs/toolkit'
import { type PersistorOptions, persistStore } from 'redux-persist'
import type { StoreCommands } from '../sync/syncTypes'
import {
  checkIfUpdateAvailable,
  openAuthenticationErrorModal,
  openConnectionErrorModal,
  openEpisodicAccessErrorModal,
  openPermissionErrorModal,
  openPhotoSyncErrorModal,
  openPreviousSyncOngoingErrorModal,
  openSyncErrorModal,
} from './commands/dialogs'
import { markEpisodicSynced } from './lists/episodics'
import { hydrateEpisodicData, hydrateStoreFromDb } from './commands/hydration'
import { openRootModal } from './rootModal'
import { rootReducer } from './rootReducer'

/** What the sync calls of the store. */
const commands = {} as StoreCommands

export const store = configureStore({
  reducer: rootReducer,
  middleware: (getDefaultMiddleware) =>
    getDefaultMiddleware({ thunk: { extraArgument: commands }, immutableCheck: false, serializableCheck: false }),
})

Object.assign(
  commands,
  bindActionCreators(
    {
      checkIfUpdateAvailable,
      hydrateEpisodicData,
      hydrateStoreFromDb,
      markEpisodicSynced,
      openAuthenticationErrorModal,
      openConnectionErrorModal,
      openEpisodicAccessErrorModal,
      openPermissionErrorModal,
      openPhotoSyncErrorModal,
      openPreviousSyncOngoingErrorModal,
      openRootModal,
      openSyncErrorModal,
    } as never,
    store.dispatch,
  ) as StoreCommands,
)

/** It reads when it is told to: until the database is free, another tab may change what is stored. */
export const persistor = persistStore(store, { manualPersist: true } as PersistorOptions)
