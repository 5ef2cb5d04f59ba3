import { StyleSheet, View } from 'react-native'
import Animated, { type AnimatedStyle } from 'react-native-reanimated'
import type { ViewStyle } from 'react-native'

/** A frame in front of the camera's picture, which shows where to hold the barcode. `edgeStyle` colours its corners. */
export const BarcodeMask = ({ edgeStyle }: { edgeStyle: AnimatedStyle<ViewStyle> }) => (
  <View style={styles.cover}>
    <View style={styles.shade} />
    <View style={styles.middle}>
      <View style={styles.shade} />
      <View style={styles.window}>
        {CORNERS.map((corner, index) => (
          <Animated.View key={index} style={[styles.corner, corner, edgeStyle]} />
        ))}
      </View>
      <View style={styles.shade} />
    </View>
    <View style={styles.shade} />
  </View>
)

const CORNERS: ViewStyle[] = [
  { top: 0, left: 0, borderTopWidth: 4, borderLeftWidth: 4 },
  { top: 0, right: 0, borderTopWidth: 4, borderRightWidth: 4 },
  { bottom: 0, left: 0, borderBottomWidth: 4, borderLeftWidth: 4 },
  { bottom: 0, right: 0, borderBottomWidth: 4, borderRightWidth: 4 },
]

const styles = StyleSheet.create({
  cover: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  shade: { flex: 1, backgroundColor: 'rgba(0, 0, 0, 0.6)' },
  middle: { flexDirection: 'row', height: 230 },
  window: { width: 280 },
  corner: { position: 'absolute', width: 20, height: 20, borderColor: '#FFF' },
})
