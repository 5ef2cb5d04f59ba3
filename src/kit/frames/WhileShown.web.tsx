import { useIsFocused } from '@react-navigation/native'
import { Activity } from 'react'
import type * as phones from './WhileShown'

/**
 * A page takes all size from a screen that another one covers. A list would find its rows without height, and draw them
 * all: it rests meanwhile.
 */
export const WhileShown: typeof phones.WhileShown = ({ children }) => (
  <Activity mode={useIsFocused() ? 'visible' : 'hidden'}>{children}</Activity>
)
