import { createAction, type UnknownAction } from '@reduxjs/toolkit'
import type { RootState } from './types'

/** The application's one dialog. A button with a handler doesn't close it: that is up to the handler. */
export interface RootModalOptions {
  title?: string
  message?: string
  /** "OK" without one. */
  leftButton?: string
  rightButton?: string
  onLeftButtonPress?: () => void
  onRightButtonPress?: () => void
  rightButtonTextStyle?: { color: string }
  description?: string
  showClickableMesssageLink?: boolean
}

interface RootCheckboxModalOptions extends Omit<RootModalOptions, 'description' | 'showClickableMesssageLink'> {
  checkbox: string
  /** The setting that the checkbox shows. */
  checkedKey: string
  onCheckboxPress: () => void
}

export interface RootModalState extends Partial<RootCheckboxModalOptions>, RootModalOptions {
  isVisible: boolean
  /** No press has asked for it. */
  isUnasked?: boolean
}

const closed: RootModalState = { isVisible: false }

const openAction = createAction<Omit<RootModalState, 'isVisible'>>('[Root Modal] Open')
/** Without a checkbox, whatever else the options hold. */
export const openRootModal = (options: RootModalOptions) => openAction({ ...options, checkbox: undefined })
export const openRootCheckboxModal = (options: RootCheckboxModalOptions) => openAction(options)
/** An action as it is when no press stands behind it. */
export const asUnasked = (action: UnknownAction) =>
  openAction.match(action) ? openAction({ ...action.payload, isUnasked: true }) : action
export const closeRootModal = createAction('[Root Modal] Close')

/** A new dialog takes the place of the one that is open. */
export function rootModalReducer(state: RootModalState = closed, action: UnknownAction): RootModalState {
  if (openAction.match(action)) return { ...action.payload, isVisible: true }
  return closeRootModal.match(action) ? closed : state
}

export const getRootModalState = (state: RootState) => state.rootModal
