import { createAction, type UnknownAction } from '@reduxjs/toolkit'

export const addCharSceneUiRefreshAction = createAction<boolean>('SET_REFRESH_CHARSCENE_SCREEN')

/**
 * Lists of characters in scenes read again when the number changes. A mere flag that falls with the next action would
 * be missed when several actions reach a screen at once.
 */
export function addCharSceneUiRefreshReducer(state = { refreshes: 0 }, action: UnknownAction) {
  const isWanted = addCharSceneUiRefreshAction.match(action) && action.payload
  return isWanted ? { refreshes: state.refreshes + 1 } : state
}
