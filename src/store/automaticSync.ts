import { useEffect, useEffectEvent, useRef } from 'react'
import { getWorkOfflineEnabled, isSyncing, isSyncingPictures } from '../sync/syncState'
import { useAppSelector, useSelectedEpisodic, useSelectedEpisodicId } from './accessors'
import { getResettingSearch } from './commands/searchReset'
import { useCancelSyncPictures, useEpisodicSyncStatus, useSyncEpisodic } from './syncAccessors'

// When the application synchronises by itself.

const INTERVAL = 180_000

/** Every three minutes, for as long as the tab bar is shown. */
export function useAutomaticSync() {
  const sync = useSyncEpisodic()
  const tick = useEffectEvent(() => sync(true))
  const isResetting = useAppSelector(getResettingSearch)
  const episodic = useSelectedEpisodic()

  // A new record of the show, which every permission sync brings, starts the time anew.
  useEffect(() => {
    if (isResetting) return
    const timer = setInterval(tick, INTERVAL)
    return () => clearInterval(timer)
  }, [isResetting, episodic])
}

/**
 * Starts one sync of the selected show, as soon as no other one is in the way. The first download is the user's wish: it
 * runs while working offline too.
 */
export function useInitialSync() {
  const episodicId = useSelectedEpisodicId()
  const isDownloaded = Boolean(useSelectedEpisodic()?.synced)
  const status = useEpisodicSyncStatus()
  const startedFor = useRef<number>(null)
  const sync = useSyncEpisodic()
  const start = useEffectEvent(() => sync(isDownloaded))
  const cancelPictures = useEffectEvent(useCancelSyncPictures())
  // A sync that wouldn't start must not stop the photos of the one that the user wanted.
  const isOffline = useAppSelector(getWorkOfflineEnabled) && isDownloaded

  useEffect(() => {
    if (isOffline || episodicId === null || episodicId === startedFor.current) return
    if (!isSyncing(status)) {
      startedFor.current = episodicId
      void start()
    } else if (isSyncingPictures(status) || !isDownloaded) {
      cancelPictures()
    }
  }, [isOffline, episodicId, status, isDownloaded])
}
