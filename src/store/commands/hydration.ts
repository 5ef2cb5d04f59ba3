import { captureException } from '../../platform/reporting/errorReporting'
import { scriptLocationService } from '../../repositories/scriptLocations'
import { vendorService } from '../../repositories/vendors'
import type { ChangedClasses } from '../../sync/storeReplies'
import {
  clearEpisodicData,
  episodicSelected,
  getProductionsByEpisodicFromDb,
  getProductionsFromDb,
  listEpisodics,
  setLoadingEpisodic,
} from '../lists/episodics'
import { getDepartmentPermissionIdsByEpisodicId } from '../permissions'
import { referenceLists } from '../lists/referenceLists'
import { createListScriptLocationCompleteAction } from '../lists/scriptLocations'
import type { AppDispatch, Command, RootState } from '../types'
import { createListVendorsCompleteAction } from '../lists/vendors'

// The store's lists are copies of the database, which the syncs change underneath them.

const PERMISSION_CLASSES = [
  'Permissions',
  'ProdPermissions',
  'CmPermissions',
  'MuPermissions',
  'PrPermissions',
  'SetPermissions',
  'HaPermissions',
  'DeletedPerms',
]

interface List {
  /** The class of the protocol whose rows it holds: when a sync has brought some, it is read again. None: always. */
  className?: string
  /** Reads the list and gives the action that puts it into the store. */
  read: (episodicId: number) => Promise<Parameters<AppDispatch>[0]>
  /** The same for every show. */
  ofAllShows?: boolean
}

const LISTS: List[] = [
  ...Object.values(referenceLists),
  {
    className: 'Vendors',
    read: async (id) => createListVendorsCompleteAction(await vendorService.getVendorsForEpisodic(id)),
  },
  { read: async (id) => createListScriptLocationCompleteAction(await scriptLocationService.getAllScriptLocations(id)) },
]

/** Everything that depends on the user who is signed in. */
export const hydrateStoreFromDb = (): Command<Promise<void>> => async (dispatch, getState) => {
  if (getState().user.id === null) return
  const { selectedEpisodic } = getState()
  const readings = [dispatch(getProductionsFromDb()), dispatch(listEpisodics())]
  await Promise.all(readings.map((reading) => reading.catch(captureException)))
  if (selectedEpisodic === null) return
  try {
    const permissions = await dispatch(getDepartmentPermissionIdsByEpisodicId(selectedEpisodic))
    if (permissions) await dispatch(hydrateEpisodicData(selectedEpisodic, null, true))
  } catch (error) {
    captureException(error)
  }
}

/**
 * Everything that depends on the show: all of it, or, after a sync, what has changed. Only the permissions and the
 * productions are waited for: they decide which screen comes next.
 */
export const hydrateEpisodicData =
  (episodicId: number, changed: ChangedClasses | null, hasPermissions = false): Command<Promise<void>> =>
  async (dispatch, getState) => {
    const userId = getState().user.id
    const isDue = (classes: readonly string[]) => !changed || classes.some((name) => changed[name])
    if (!hasPermissions && isDue(PERMISSION_CLASSES)) {
      await dispatch(getDepartmentPermissionIdsByEpisodicId(episodicId))
    }
    // It may have been closed for changes.
    if (changed?.Episodics) await dispatch(listEpisodics()).catch(captureException)
    if (isDue(['ProdPermissions', 'Productions', 'DeletedPerms'])) {
      await dispatch(getProductionsByEpisodicFromDb(episodicId)).catch(captureException)
    }
    for (const { className, read, ofAllShows } of LISTS) {
      // What was deleted may stand in any of them, and no form can be saved with it.
      if (className && !isDue([className, 'Deleted'])) continue
      const isWanted = ({ user, selectedEpisodic }: RootState) =>
        user.id === userId && (ofAllShows || selectedEpisodic === episodicId)
      read(episodicId).then((action) => {
        if (isWanted(getState())) dispatch(action)
      }, captureException)
    }
  }

/** The selection whose loading is shown. */
let newestSelection = 0

/** Makes a show the selected one and loads its data. Without a show nothing is selected. */
export const selectEpisodic =
  (episodicId: number | null): Command<Promise<void>> =>
  async (dispatch) => {
    const selection = ++newestSelection
    dispatch(setLoadingEpisodic(true))
    dispatch(clearEpisodicData())
    dispatch(episodicSelected(episodicId))
    try {
      if (episodicId !== null) await dispatch(hydrateEpisodicData(episodicId, null))
    } finally {
      if (selection === newestSelection) dispatch(setLoadingEpisodic(false))
    }
  }
