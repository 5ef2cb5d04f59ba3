import type { RefAttributes } from 'react'
import { ScrollView, type ScrollViewProps } from 'react-native'
import { useHasMouse } from './mouse'

interface StripProps extends ScrollViewProps, RefAttributes<ScrollView> {
  /** The wheel of a mouse moves the page in which it lies: the strip has a bar for it. */
  inPage?: boolean
}

/** Scrolls sideways. In Firefox the keyboard would stop at the strip itself too, not only at what lies in it. */
export function Strip({ inPage = false, ...props }: StripProps) {
  const hasMouse = useHasMouse()
  return <ScrollView horizontal showsHorizontalScrollIndicator={inPage && hasMouse} tabIndex={-1} {...props} />
}
