import { useIsFocused } from '@react-navigation/native'
import { useLayoutEffect, useRef } from 'react'
import type * as phones from './ShownScreen'
import { markScreen } from './singlePress.web'

/** Who uses the keyboard and comes back to a screen goes on where another one covered it. */
export const ShownScreen: typeof phones.ShownScreen = ({ isForm, children }) => {
  const isFocused = useIsFocused()
  const left = useRef<HTMLElement>(null)
  useLayoutEffect(() => {
    if (!isFocused) return
    markScreen(isForm)
    if (document.activeElement === document.body) left.current?.focus()
    return () => {
      left.current = document.querySelector(':focus-visible')
    }
  }, [isFocused, isForm])
  return children
}
