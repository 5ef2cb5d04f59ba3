import { createAction, type UnknownAction } from '@reduxjs/toolkit'
import { joined } from '../text/joined'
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

/** Whether the next sync tells it again. */
export type Unasked = 'once' | 'repeated'

export interface RootModalState extends Partial<RootCheckboxModalOptions>, RootModalOptions {
  isVisible: boolean
  /** No press has asked for it. */
  unasked?: Unasked
}

const closed: RootModalState = { isVisible: false }

const openAction = createAction<Omit<RootModalState, 'isVisible'>>('[Root Modal] Open')
/** Without a checkbox, whatever else the options hold. */
export const openRootModal = (options: RootModalOptions) => openAction({ ...options, checkbox: undefined })
export const openRootCheckboxModal = (options: RootCheckboxModalOptions) => openAction(options)
/** An action as it is when no press stands behind it. */
export const asUnasked = (action: UnknownAction, unasked: Unasked) =>
  openAction.match(action) ? openAction({ ...action.payload, unasked }) : action
export const closeRootModal = createAction('[Root Modal] Close')

/**
 * A new dialog takes the place of the one that is open. What comes by itself waits for the next sync, if that tells it again,
 * and stands below what nobody else would tell.
 */
export function rootModalReducer(state: RootModalState = closed, action: UnknownAction): RootModalState {
  if (closeRootModal.match(action)) return closed
  if (!openAction.match(action)) return state
  const dialog = { ...action.payload, isVisible: true }
  if (!state.isVisible || !dialog.unasked) return dialog
  if (dialog.unasked === 'repeated') return state
  return state.unasked === 'once' ? withMore(state, dialog) : dialog
}

function withMore(state: RootModalState, { title, message }: RootModalState): RootModalState {
  const isTold = [title, message].every((text) => !text || joined('\n', state.title, state.message).includes(text))
  return isTold ? state : { ...state, message: joined('\n\n', state.message, joined('\n', title, message)) }
}

export const getRootModalState = (state: RootState) => state.rootModal
