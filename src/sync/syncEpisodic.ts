import { isNetworkError, isSignInRefused, isStorageFull } from '../platform/reporting/appErrors'
import { captureException } from '../platform/reporting/errorReporting'
import type { Episodic } from '../entities/shows'
import { getNetworkState } from '../platform/network/network'
import { calmDown, hurry } from '../platform/network/patience'
import { storeAllTexts } from '../repositories/notes'
import { isWatermarked, pictures } from '../repositories/pictures'
import { exchangeRows } from './exchangeRows'
import { type Notices, readNotice } from './notices'
import { outcomeOf } from './outcome'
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
  /** The user hasn't asked for it. */
  auto: boolean
  /** The user has pressed Sync again, and what was typed until then is to go up too. */
  isWantedAgain: boolean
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

let lastRun: EpisodicRun | undefined
let lastEnd: Promise<void> = Promise.resolve()

/**
 * Sends the user's changes, stores those of others, then exchanges the photos. It never fails: a failure ends in a
 * dialog. While another run exchanges data, that one goes on until it has sent what the user wants sent.
 */
export const syncEpisodic =
  (episodic: Episodic, auto = true): SyncCommand =>
  async (dispatch, getState) => {
    if (auto && getWorkOfflineEnabled(getState())) return
    const userId = getState().user.id
    hurry(auto)
    await dispatch(endPictures(auto))
    if (getState().user.id !== userId) return
    if (!isSyncing(getState().episodicSync.status)) {
      lastEnd = dispatch(startRun(episodic, auto))
      await lastEnd
    } else if (!auto) {
      Object.assign(lastRun!, { auto, isWantedAgain: true })
    }
  }

/** Photos take long, and what was typed must not wait for them: the next run goes on with them. */
const endPictures =
  (auto: boolean): SyncCommand =>
  async (dispatch, getState) => {
    const isBusy = () => isSyncingPictures(getState().episodicSync.status)
    if (!isBusy()) return
    const isWanted = !auto || (await hasChanges(getState().user.id!))
    if (!isWanted || !isBusy()) return
    dispatch(setCancelSyncPictures(true))
    await lastEnd
  }

/** What was just typed counts too. */
async function hasChanges(userId: number): Promise<boolean> {
  await storeAllTexts()
  return (await getUpdatedDataCounts(userId)).length > 0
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
    const details = { episodic, auto, isWantedAgain: false, watermarked, told: [] }
    await dispatch(
      runForUser(
        (run) => exchange((lastRun = Object.assign(run, details))),
        (error, run) => {
          const failed = run as EpisodicRun
          showFailure(error, failed)
          // The next run tells of a failure again, but not of what was refused.
          showNotices(failed)
          failed.dispatch(setEpisodicSyncStatus(SyncStatus.Failed))
        },
      ),
    )
  }

async function exchange(run: EpisodicRun): Promise<void> {
  const { dispatch, commands } = run
  run.isWantedAgain = false
  const unstored = (await storeAllTexts()).find(Boolean)
  await pictures.recoverFromBackup()
  await pictures.finishRenaming()
  const [failure, reply] = await outcomeOf(exchangeRows(run))
  if (reply === null) return
  const canSendPictures = await mayPicturesTravel(run)
  if (await mustGoOn(run, failure)) return exchange(run)
  if (failure) {
    // What goes up needs no room here.
    if (isStorageFull(failure) && canSendPictures) await sendPictures(run)
    throw failure
  }
  showNotices(run)
  if (canSendPictures) {
    await sendPictures(run)
    dispatch(setEpisodicSyncStatus(SyncStatus.DownloadPictures))
    await downloadPictures(run)
  }
  // It waits outside the database, and the user mustn't take it for sent.
  if (unstored && !run.auto) throw unstored
  if (!run.getState().episodicSync.cancelSyncPictures) calmDown()
  dispatch(setEpisodicSyncStatus(SyncStatus.Complete))
  commands.checkIfUpdateAvailable(readNotice(reply, 'latestVersion'), readNotice(reply, 'latestVersionMessage'))
}

/**
 * Whether the user has pressed Sync meanwhile, and something of what they wanted sent is still here. What was given up begins
 * anew by itself, unless the user waits for the end.
 */
async function mustGoOn(run: EpisodicRun, failure: Error | null): Promise<boolean> {
  if (failure?.name === 'GivenUpError' && !run.getState().episodicSync.cancelSyncPictures) run.isWantedAgain = true
  while (run.isWantedAgain && !run.isOver()) {
    run.isWantedAgain = false
    if (failure || (await hasChanges(run.userId))) return true
  }
  return false
}

async function mayPicturesTravel({ getState }: EpisodicRun): Promise<boolean> {
  return !getSyncPhotosOnlyOnWifi(getState()) || (await getNetworkState()).type === 'wifi'
}

function sendPictures(run: EpisodicRun): Promise<void> {
  run.dispatch(setEpisodicSyncStatus(SyncStatus.UploadPictures))
  return uploadPictures(run)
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

function showFailure(error: unknown, { commands, episodic, auto, getState }: EpisodicRun) {
  const { name } = error as Error
  if (isSignInRefused(error)) {
    captureException(error)
    commands.openAuthenticationErrorModal(auto)
  } else if (name === 'PreviousSyncOngoingError') {
    commands.openPreviousSyncOngoingErrorModal()
  } else if (name === 'PermissionError') {
    commands.openEpisodicAccessErrorModal(episodic.series_title)
  } else if (isNetworkError(error)) {
    // Whoever has ended it sees whether the next one works.
    if (!getState().episodicSync.cancelSyncPictures) commands.openConnectionErrorModal(auto)
  } else {
    captureException(error)
    commands.openSyncErrorModal(error)
  }
}
