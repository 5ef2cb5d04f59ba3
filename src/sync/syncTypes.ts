import type { ThunkAction, ThunkDispatch, UnknownAction } from '@reduxjs/toolkit'
import type { Episodic, Permission } from '../entities/shows'
import type { AuthState } from './user'
import type { EpisodicSyncState, SyncSettings } from './syncState'
import type { ChangedClasses } from './storeReplies'

/** What the sync reads of the store. */
export interface SyncState extends AuthState {
  episodicSync: EpisodicSyncState
  settings: SyncSettings
  permissions: Pick<Permission, 'watermark'>
  episodics: Readonly<Record<number, Episodic>>
  /** The show's server id. */
  selectedEpisodic: number | null
}

export enum PermissionErrorType {
  EpisodicAccess = 1,
  ProductionAccess,
  DepartmentAccess,
}

/** Why the server refused changes: `perm_error` of its reply. */
export interface PermissionRefusal {
  type: PermissionErrorType
  /** The refusal concerns the show that is being synchronised. */
  current: boolean
  seriesTitle: string
  prodName: string
  classes: string[]
}

/** What the server has said to the user during a sync. */
export interface ServerNotices {
  messages: readonly { title?: string; body?: string }[]
  refusal?: PermissionRefusal
  /** They are back in the camera. */
  hasRefusedPhotos: boolean
}

/** What the store does for the sync: it lies above the sync, so it hands these in, ready to be called. */
export interface StoreCommands {
  /** Nothing opens when there are none. With `auto` the user's wish not to see a refusal again is respected. */
  openServerNoticesModal(notices: ServerNotices, auto: boolean): unknown
  /** With `auto` not before the third failure in a row. */
  openAuthenticationErrorModal(auto: boolean): unknown
  openPreviousSyncOngoingErrorModal(): unknown
  openEpisodicAccessErrorModal(seriesTitle: string | null): unknown
  /** With `auto` the user's wish not to see the dialog again is respected. */
  openConnectionErrorModal(auto: boolean): unknown
  openSyncErrorModal(error: unknown): unknown
  openPhotoSyncErrorModal(failures: number): unknown
  /** Without `changed` all of the show. */
  hydrateEpisodicData(episodicId: number, changed: ChangedClasses | null): Promise<unknown>
  hydrateStoreFromDb(): Promise<unknown>
  markEpisodicSynced(episodicId: number): unknown
  checkIfUpdateAvailable(latestVersion?: string, message?: string): unknown
}

export type SyncDispatch = ThunkDispatch<SyncState, StoreCommands, UnknownAction>
export type SyncCommand<Result = void> = ThunkAction<Promise<Result>, SyncState, StoreCommands, UnknownAction>
