import type { ThunkAction, ThunkDispatch, UnknownAction } from '@reduxjs/toolkit'
import type { StoreCommands } from '../sync/syncTypes'
import type { RootState } from './rootReducer'

export type { RootState }
export type AppDispatch = ThunkDispatch<RootState, StoreCommands, UnknownAction>
/** A command: dispatch it, and get what it returns. */
export type Command<Result = void> = ThunkAction<Result, RootState, StoreCommands, UnknownAction>
