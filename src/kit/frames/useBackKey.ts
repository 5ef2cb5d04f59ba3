import { useIsFocused } from '@react-navigation/native'
import { useEffect, useEffectEvent } from 'react'
import { onBackKey } from '../../platform/device/backKey'

/** While the screen has the focus, the device's back key does this and doesn't go back. */
export function useBackKey(press: () => void) {
  const isFocused = useIsFocused()
  const onPress = useEffectEvent(press)
  useEffect(() => (isFocused ? onBackKey(() => onPress()) : undefined), [isFocused])
}
