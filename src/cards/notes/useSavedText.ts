import { useIsFocused } from '@react-navigation/native'
import { useContext, useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react'
import { AppState } from 'react-native'
import { useTranslation } from 'react-i18next'
import { showZelToast } from '../../kit'
import {
  getUnsavedText,
  keepText,
  replaceText,
  type SaveText,
  storeAllTexts,
  storeText,
  takeUpLeftText,
  watchUnsavedTexts,
} from '../../repositories/notes'
import { useUserId } from '../../store/accessors'
import { IsPageShown } from '../../store/useReading'

/** Each user has texts of their own: the next one on the device sees nothing of them. */
const usePlace = (name: string) => `${useUserId()} ${name}`

interface SavedText {
  value: string | null | undefined
  onSave: SaveText
  pause?: number
  editable: boolean
}

/**
 * The text of a box that saves itself, and a function that takes what is typed. `value` is what is stored, undefined until
 * it has been read. A new one is shown once nothing is unsaved, unless it only lacks blanks that were just typed.
 */
export function useSavedText(name: string, { value, onSave, pause, editable }: SavedText) {
  const { t } = useTranslation()
  const place = usePlace(name)
  const unsaved = useSyncExternalStore(watchUnsavedTexts, () => getUnsavedText(place))
  const [shown, setShown] = useState({ value, text: value ?? '' })
  const isFocused = useIsFocused()
  const isShown = useContext(IsPageShown) && isFocused
  const saving = { save: onSave, tellFailure: () => showZelToast(t('errors.textNotSaved')), pause }

  if (unsaved !== undefined) {
    if (unsaved !== shown.text) setShown({ value: shown.value, text: unsaved })
  } else if (value !== undefined && value !== shown.value) {
    const text = value ?? ''
    setShown({ value, text: text.trim() === shown.text.trim() ? shown.text : text })
  }

  // Whoever opens the place again goes on with what was left there, and tries again to save what has failed.
  const canGoOn = isShown && editable && value !== undefined
  const takeUp = useEffectEvent(() => takeUpLeftText(place, value ?? '', saving))
  useEffect(() => {
    if (canGoOn) takeUp()
    if (isShown) void storeText(place)
  }, [canGoOn, isShown, place])

  const type = (text: string) => keepText(place, text, shown.text, saving)
  return [shown.text, type] as const
}

/** For a form that holds the same text: what waits to be stored, and ways to store it first and to replace it. */
export function useUnsavedText(name: string) {
  const place = usePlace(name)
  return {
    text: useSyncExternalStore(watchUnsavedTexts, () => getUnsavedText(place)),
    store: () => storeText(place),
    replace: (text: string) => replaceText(place, text),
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
