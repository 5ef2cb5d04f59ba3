import { useIsFocused } from '@react-navigation/native'
import { useContext, useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react'
import { AppState } from 'react-native'
import { useTranslation } from 'react-i18next'
import { showZelToast } from '../../kit'
import { captureException } from '../../platform/reporting/errorReporting'
import {
  getLeftPlaces,
  getUnsavedText,
  keepLostNote,
  keepText,
  replaceText,
  storeAllTexts,
  storeText,
  takeUpLeftText,
  watchUnsavedTexts,
} from '../../repositories/notes'
import { useAppDispatch, useAppSelector, useUserId } from '../../store/accessors'
import { IsPageShown } from '../../store/useReading'
import { useSyncEpisodic } from '../../store/syncAccessors'
import { isSyncingPictures, SyncStatus } from '../../sync/syncState'
import { textAt, type TextPlace } from './savedTexts'

/** Each user has texts of their own: the next one on the device sees nothing of them. */
const keyOf = (userId: number | null, place: TextPlace) => JSON.stringify([userId, ...place])

/** Ways to store a text for this user. */
function useSaving() {
  const { t } = useTranslation()
  const userId = useUserId()!
  const dispatch = useAppDispatch()
  return (place: TextPlace) => ({
    async save(text: string, former: string, thing = '') {
      const isStored = await textAt(place).save({ text, former, userId, dispatch })
      if (!isStored && text) await keepLostNote(userId, { thing, note: text }, former)
    },
    readThing: textAt(place).readThing,
    tellFailure: () => showZelToast(t('errors.textNotSaved')),
  })
}

interface SavedText {
  value: string | null | undefined
  pause?: number
  editable: boolean
}

/**
 * The text of a box that saves itself, and a function that takes what is typed. `value` is what is stored, undefined until
 * it has been read. A new one is shown once nothing is unsaved, unless it only lacks blanks that were just typed.
 */
export function useSavedText(place: TextPlace, { value, pause, editable }: SavedText) {
  const key = keyOf(useUserId(), place)
  const unsaved = useSyncExternalStore(watchUnsavedTexts, () => getUnsavedText(key))
  const [shown, setShown] = useState({ value, text: value ?? '' })
  const isFocused = useIsFocused()
  const isShown = useContext(IsPageShown) && isFocused
  const saving = { ...useSaving()(place), pause }

  if (unsaved !== undefined) {
    if (unsaved !== shown.text) setShown({ value: shown.value, text: unsaved })
  } else if (value !== undefined && value !== shown.value) {
    const text = value ?? ''
    setShown({ value, text: text.trim() === shown.text.trim() ? shown.text : text })
  }

  // Whoever opens the place again goes on with what was left there, and tries again to save what has failed.
  const canGoOn = isShown && editable && value !== undefined
  const takeUp = useEffectEvent(() => takeUpLeftText(key, value ?? '', saving))
  useEffect(() => {
    if (canGoOn) takeUp()
    if (isShown) void storeText(key)
  }, [canGoOn, isShown, key])

  const type = (text: string) => keepText(key, text, shown.text, saving)
  return [shown.text, type] as const
}

/** For a form that holds the same text: what waits to be stored, and ways to store it first and to replace it. */
export function useUnsavedText(place: TextPlace) {
  const key = keyOf(useUserId(), place)
  return {
    text: useSyncExternalStore(watchUnsavedTexts, () => getUnsavedText(key)),
    async store() {
      const failure = await storeText(key)
      if (failure) throw failure
    },
    replace: (text: string) => replaceText(key, text),
  }
}

/** Phones stop timers in the background and may end the application there: nothing waits any longer then. */
export function useSavingOnLeave() {
  useEffect(() => {
    const subscription = AppState.addEventListener('change', storeAllTexts)
    return () => {
      subscription.remove()
      void storeAllTexts()
    }
  }, [])
}

/**
 * What was left at a place goes to the others too, though nobody may open the place again. A sync comes first: what they
 * have written there since stays.
 */
export function useSendingLeftTexts() {
  const userId = useUserId()
  const saving = useSaving()
  const sync = useSyncEpisodic()
  const hasLoaded = useAppSelector(
    ({ episodicSync: { status } }) => status === SyncStatus.Complete || isSyncingPictures(status),
  )
  const send = useEffectEvent(async () => {
    const left = getLeftPlaces()
    for (const key of left) {
      const [owner, ...place] = JSON.parse(key) as [number, ...TextPlace]
      if (owner === userId) takeUpLeftText(key, (await textAt(place).read()) ?? '', saving(place))
    }
    if (getLeftPlaces().length === left.length) return
    await storeAllTexts()
    await sync(true)
  })
  useEffect(() => {
    if (hasLoaded) send().catch(captureException)
  }, [hasLoaded])
}
