import { useIsFocused } from '@react-navigation/native'
import { Activity, type RefObject, useLayoutEffect } from 'react'
import type { View } from 'react-native'
import type * as phones from './WhileShown'

/**
 * A page takes all size from a screen that another one covers. A list would find its rows without height, and draw them
 * all: it rests meanwhile.
 */
export const WhileShown: typeof phones.WhileShown = ({ frame, children }) => {
  const isFocused = useIsFocused()
  useLayoutEffect(() => {
    if (isFocused) tellPlace(frame)
  }, [isFocused, frame])
  return <Activity mode={isFocused ? 'visible' : 'hidden'}>{children}</Activity>
}

/** What a list heard of its last scrolling may be that it stands at its top, as everything does that has no size. */
function tellPlace(frame?: RefObject<View | null>) {
  let element = (frame?.current as unknown as HTMLElement | null)?.querySelector('[data-index]')
  while (element && !element.scrollTop) element = element.parentElement
  element?.dispatchEvent(new Event('scroll'))
}
