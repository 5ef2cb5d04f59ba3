import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { Icon, Touchable } from '../../../kit'
import { DeviceImage } from '../../../platform/device/DeviceImage'
import { BLACK_TRANSPARENT, GRAY_INPUT_BORDER, OCEAN_BLUE, WHITE } from '../../../text/colours'

interface Props {
  uri: string
  selected: boolean
  /** For a screen reader. */
  label: string
  onPress: () => void
  style: StyleProp<ViewStyle>
}

/** A photo that can be selected. */
export function CameraRollImage({ uri, selected, label, onPress, style }: Props) {
  return (
    <Touchable
      role="checkbox"
      aria-checked={selected}
      aria-label={label}
      onPress={onPress}
      style={[styles.tile, style]}
    >
      <DeviceImage source={uri} style={StyleSheet.absoluteFill} />
      {selected && <View style={[StyleSheet.absoluteFill, styles.veil]} />}
      <View style={[styles.disc, selected && styles.selected]}>
        {selected && <Icon name="check" size={20} strokeWidth={3} color={WHITE} />}
      </View>
    </Touchable>
  )
}

const styles = StyleSheet.create({
  tile: { borderRadius: 8, overflow: 'hidden', backgroundColor: GRAY_INPUT_BORDER },
  veil: { backgroundColor: WHITE, opacity: 0.6 },
  disc: {
    position: 'absolute',
    top: 4,
    right: 4,
    width: 32,
    height: 32,
    borderRadius: 16,
    borderWidth: 2,
    borderColor: WHITE,
    backgroundColor: BLACK_TRANSPARENT,
    alignItems: 'center',
    justifyContent: 'center',
  },
  selected: { backgroundColor: OCEAN_BLUE },
})
