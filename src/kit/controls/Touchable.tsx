import type { ReactNode, Ref } from 'react'
import { Pressable, type PressableProps, type StyleProp, View, type ViewStyle } from 'react-native'
import { focusRing, pressWithSpace } from './keyboard'
import { InsideTouchable } from './text'

export interface TouchableProps extends Omit<PressableProps, 'children' | 'style'> {
  children?: ReactNode
  ref?: Ref<View>
  /** While it is pressed. */
  activeOpacity?: number
  style?: StyleProp<ViewStyle>
}

/** Whatever can be pressed. Without `onPress` it is a plain box. */
export function Touchable({ activeOpacity = 0.5, style, children, ...props }: TouchableProps) {
  const { role = 'button', onPress } = props
  if (!onPress) return <View style={style}>{children}</View>
  return (
    <Pressable
      role={role}
      {...(role === 'button' || role === 'link' ? null : pressWithSpace(onPress))}
      {...props}
      style={({ pressed }) => [focusRing, style, pressed && { opacity: activeOpacity }]}
    >
      <InsideTouchable value>{children}</InsideTouchable>
    </Pressable>
  )
}
