import { createAction, createReducer } from '@reduxjs/toolkit'
import type { Picture } from '../entities/pictures'

export enum SyncStatus {
  /** the downloaded rows are being applied */
  Loading,
  Complete,
  Failed,
  /** no run since the start or the last log-out */
  Inactive,
  /** the exchange with the server */
  Http,
  /** local rows receive their server ids */
  Saving,
  UploadPictures,
  DownloadPictures,
}

export enum ActionStatus {
  Loading,
  Complete,
  Failed,
  Inactive,
}

const IDLE: unknown[] = [SyncStatus.Complete, SyncStatus.Failed, SyncStatus.Inactive]
const DATA: unknown[] = [SyncStatus.Loading, SyncStatus.Saving, SyncStatus.Http]
const PICTURES: unknown[] = [SyncStatus.UploadPictures, SyncStatus.DownloadPictures]

export const isSyncing = (status: unknown) => !IDLE.includes(status)
export const isSyncingData = (status: unknown) => DATA.includes(status)
export const isSyncingPictures = (status: unknown) => PICTURES.includes(status)
export const isFinished = (status: unknown) => status === SyncStatus.Complete || status === SyncStatus.Failed

export const setEpisodicSyncStatus = createAction(
  '[Sync] Set Episodic Sync Status',
  (status: SyncStatus, episodicId?: number | null) => ({ payload: { status, episodicId } }),
)
export const setEpisodicSyncUploadProgress = createAction<number>('[Sync] Set Episodic Sync Upload Progress')
export const setEpisodicSyncDownloadProgress = createAction<number>('[Sync] Set Episodic Sync Download Progress')
export const setEpisodicSyncProgress = createAction<number>('[Sync] Set Episodic Sync Progress')
export const setCancelSyncPictures = createAction<boolean>('[Sync] Set Cancel Sync Pictures')
export const getPicturesToDownloadCountComplete = createAction<number>('[Sync] Get Pictures to Download Count Complete')
export const getPicturesToUploadCountComplete = createAction<number>('[Sync] Get Pictures to Upload Count Complete')
export const getPicturesToUpload = createAction<Picture[]>('[Sync] Get Pictures to Upload')
export const setAutoSyncFailureCount = createAction<number>('[Sync] Set Auto Sync Failure Count')
export const setPermsSyncStatus = createAction<ActionStatus>('[Sync] Set Perms Sync Status')

export interface EpisodicSyncState {
  status: SyncStatus
  /** The show that was synchronised last. */
  episodicId: number | null
  /** These three go from 0 to 1. */
  progress: number
  uploadProgress: number
  downloadProgress: number
  /** Asks the picture phases to stop. */
  cancelSyncPictures: boolean
  picturesToUpload: number
  picturesToDownload: number
  picturesToUploadUnSync: Picture[]
  /** Automatic runs with failed uploads since the user was last told of them. */
  autoSyncFailureCount: number
}

const idle: EpisodicSyncState = {
  status: SyncStatus.Inactive,
  episodicId: null,
  progress: 0,
  uploadProgress: 0,
  downloadProgress: 0,
  cancelSyncPictures: false,
  picturesToUpload: 0,
  picturesToDownload: 0,
  picturesToUploadUnSync: [],
  autoSyncFailureCount: 0,
}

export const episodicSyncReducer = createReducer(idle, (builder) =>
  builder
    .addCase(setEpisodicSyncStatus, (state, { payload: { status, episodicId } }) => ({
      ...state,
      status,
      episodicId: episodicId || state.episodicId,
      progress: 0,
    }))
    .addCase(setEpisodicSyncUploadProgress, (state, { payload }) => ({ ...state, uploadProgress: payload }))
    .addCase(setEpisodicSyncDownloadProgress, (state, { payload }) => ({ ...state, downloadProgress: payload }))
    .addCase(setEpisodicSyncProgress, (state, { payload }) => ({ ...state, progress: payload }))
    .addCase(setCancelSyncPictures, (state, { payload }) => ({ ...state, cancelSyncPictures: payload }))
    .addCase(getPicturesToDownloadCountComplete, (state, { payload }) => ({ ...state, picturesToDownload: payload }))
    .addCase(getPicturesToUploadCountComplete, (state, { payload }) => ({ ...state, picturesToUpload: payload }))
    .addCase(getPicturesToUpload, (state, { payload }) => ({ ...state, picturesToUploadUnSync: payload }))
    .addCase(setAutoSyncFailureCount, (state, { payload }) => ({ ...state, autoSyncFailureCount: payload })),
)

export const permsSyncReducer = createReducer({ status: ActionStatus.Inactive }, (builder) =>
  builder.addCase(setPermsSyncStatus, (_, { payload }) => ({ status: payload })),
)

export interface SyncSettings {
  /** Automatic syncs do nothing. */
  workOfflineEnabled: boolean
  photoSyncWifiEnabled: boolean
  photoSyncFullSizeEnabled: boolean
}

interface WithSettings {
  settings: SyncSettings
}

export const getWorkOfflineEnabled = ({ settings }: WithSettings) => settings.workOfflineEnabled
export const getSyncPhotosOnlyOnWifi = ({ settings }: WithSettings) => settings.photoSyncWifiEnabled
export const getPhotoSyncFullSizeEnabled = ({ settings }: WithSettings) => settings.photoSyncFullSizeEnabled
