import { isNetworkError, isSignInRefused, isStorageFull } from '../platform/reporting/appErrors'
import { captureException } from '../platform/reporting/errorReporting'
import type { Episodic } from '../entities/shows'
import { getNetworkState } from '../platform/network/network'
import { isWatermarked, pictures } from '../repositories/pictures'
import { exchangeRows } from './exchangeRows'
import { type Notices, readNotice } from './notices'
import { downloadPictures, uploadPictures } from './photos/photoTransfer'
import type { PermissionRefusal, SyncCommand } from './syncTypes'
import {
  getSyncPhotosOnlyOnWifi,
  getWorkOfflineEnabled,
  isSyncing,
  isSyncingPictures,
  setCancelSyncPictures,
  setEpisodicSyncDownloadProgress,
  setEpisodicSyncStatus,
  setEpisodicSyncUploadProgress,
  SyncStatus,
} from './syncState'
import { getUpdatedDataCounts } from './upload/changeSet'
import { runForUser, type UserRun } from './user/runForUser'

/** One exchange of a show with the server. */
export interface EpisodicRun extends UserRun {
  episodic: Episodic
  auto: boolean
  watermarked: boolean
  /** What the server's replies say to the user, until it is shown. */
  told: Told[]
}

interface Told {
  message?: Notices['message']
  refusal?: PermissionRefusal
  /** They are back in the camera. */
  hasRefusedPhotos: boolean
}

let lastRun: Promise<void> = Promise.resolve()

/**
 * Sends the user's changes, stores those of others, then exchanges the photos. It never fails: a failure ends in a
 * dialog. Nothing happens while another run exchanges data.
 */
export const syncEpisodic =
  (episodic: Episodic, auto = true): SyncCommand =>
  async (dispatch, getState) => {
    if (auto && getWorkOfflineEnabled(getState())) return
    const userId = getState().user.id
    await dispatch(endPictures(auto))
    if (isSyncing(getState().episodicSync.status) || getState().user.id !== userId) return
    lastRun = dispatch(startRun(episodic, auto))
    await lastRun
  }

/** Photos take long, and what was typed must not wait for them: the next run goes on with them. */
const endPictures =
  (auto: boolean): SyncCommand =>
  async (dispatch, getState) => {
    const isBusy = () => isSyncingPictures(getState().episodicSync.status)
    if (!isBusy()) return
    const hasChanges = !auto || (await getUpdatedDataCounts(getState().user.id!)).length > 0
    if (!hasChanges || !isBusy()) return
    dispatch(setCancelSyncPictures(true))
    await lastRun
  }

const startRun =
  (episodic: Episodic, auto: boolean): SyncCommand =>
  async (dispatch, getState) => {
    dispatch(setEpisodicSyncUploadProgress(0))
    dispatch(setEpisodicSyncDownloadProgress(0))
    // Set before anything is waited for, the status keeps a second run from starting.
    dispatch(setEpisodicSyncStatus(SyncStatus.Http, episodic.api_id))
    dispatch(setCancelSyncPictures(false))

    const watermarked = isWatermarked(episodic, getState().permissions)
    const details = { episodic, auto, watermarked, told: [] }
    await dispatch(
      runForUser(
        (run) => exchange({ ...run, ...details }),
        (error, run) => {
          showFailure(error, { ...run, ...details })
          // The next run tells of a failure again, but not of what was refused.
          showNotices({ ...run, ...details })
          run.dispatch(setEpisodicSyncStatus(SyncStatus.Failed))
        },
      ),
    )
  }

async function exchange(run: EpisodicRun): Promise<void> {
  await pictures.recoverFromBackup()
  await pictures.finishRenaming()
  const reply = await exchangeRows(run).catch(async (error) => {
    // What goes up needs no room here.
    if (isStorageFull(error)) await sendPictures(run)
    throw error
  })
  if (!reply) return
  showNotices(run)
  const { dispatch, commands } = run
  if (await sendPictures(run)) {
    dispatch(setEpisodicSyncStatus(SyncStatus.DownloadPictures))
    await downloadPictures(run)
  }
  dispatch(setEpisodicSyncStatus(SyncStatus.Complete))
  commands.checkIfUpdateAvailable(readNotice(reply, 'latestVersion'), readNotice(reply, 'latestVersionMessage'))
}

/** Tells whether photos may travel by this network. */
async function sendPictures(run: EpisodicRun): Promise<boolean> {
  const { type } = await getNetworkState()
  if (getSyncPhotosOnlyOnWifi(run.getState()) && type !== 'wifi') return false
  run.dispatch(setEpisodicSyncStatus(SyncStatus.UploadPictures))
  await uploadPictures(run)
  return true
}

/** In one dialog: a second one would take its place. */
function showNotices({ told, commands, auto }: EpisodicRun) {
  const replies = told.splice(0)
  const refusals = replies.flatMap(({ refusal }) => refusal ?? [])
  const classes = [...new Set(refusals.flatMap((refusal) => refusal.classes ?? []))]
  commands.openServerNoticesModal(
    {
      messages: replies.flatMap(({ message }) => (message?.title ? message : [])),
      refusal: refusals[0] && { ...refusals[0], classes },
      hasRefusedPhotos: replies.some(({ hasRefusedPhotos }) => hasRefusedPhotos),
    },
    auto,
  )
}

function showFailure(error: unknown, { commands, episodic, auto }: EpisodicRun) {
  const { name } = error as Error
  if (isSignInRefused(error)) {
    captureException(error)
    commands.openAuthenticationErrorModal(auto)
  } else if (name === 'PreviousSyncOngoingError') {
    commands.openPreviousSyncOngoingErrorModal()
  } else if (name === 'PermissionError') {
    commands.openEpisodicAccessErrorModal(episodic.series_title)
  } else if (isNetworkError(error)) {
    commands.openConnectionErrorModal(auto)
  } else {
    captureException(error)
    commands.openSyncErrorModal(error)
  }
}
