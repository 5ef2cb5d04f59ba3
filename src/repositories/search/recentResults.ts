import { createAction, type Dispatch } from '@reduxjs/toolkit'

export type SearchCategory = 'scene' | 'character' | 'actor' | 'inventory' | 'change' | 'makeup' | 'hair' | 'set'

/** Something found or viewed: `type` and `id` name it, the other fields are what lists show. */
export interface SearchResult {
  readonly type: SearchCategory
  readonly id: string | number
  readonly [field: string]: unknown
}

/** Rows that tell what the server has deleted: `type_id` and `thing_id`. */
type Deletions = readonly Readonly<Record<string, unknown>>[]

export const addRecentSearch = createAction<{ episodicId: number; searchResult: SearchResult }>(
  '[Search] Add Recent Search Result',
)
export const addRecentEntity = createAction<{ episodicId: number; entityResult: SearchResult }>(
  '[Search] Add Recent Entity Result',
)
export const removeRecentEntities = createAction<{ episodic_Id: number; webData: Deletions }>(
  '[Search] Remove Recent Entity Result',
)

/** The recent results of the selected show. */
type Command = (dispatch: Dispatch, getState: () => { readonly selectedEpisodic: number | null }) => void

export const addRecentSearchResult =
  (searchResult: SearchResult): Command =>
  (dispatch, getState) =>
    dispatch(addRecentSearch({ episodicId: getState().selectedEpisodic!, searchResult }))

export const addRecentEntityResult =
  (entityResult: SearchResult): Command =>
  (dispatch, getState) =>
    dispatch(addRecentEntity({ episodicId: getState().selectedEpisodic!, entityResult }))

export const RemoveRecentEntityResult =
  (webData: Deletions): Command =>
  (dispatch, getState) =>
    dispatch(removeRecentEntities({ episodic_Id: getState().selectedEpisodic!, webData }))
