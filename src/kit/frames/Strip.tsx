import type { RefAttributes } from 'react'
import { ScrollView, type ScrollViewProps } from 'react-native'

/** Scrolls sideways. In Firefox the keyboard would stop at the strip itself too, not only at what lies in it. */
export const Strip = (props: ScrollViewProps & RefAttributes<ScrollView>) => (
  <ScrollView horizontal showsHorizontalScrollIndicator={false} tabIndex={-1} {...props} />
)
