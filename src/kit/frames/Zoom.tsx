import { type ReactNode, useEffect, useEffectEvent, useState } from 'react'
import { type LayoutRectangle, ScrollView, StyleSheet, View } from 'react-native'
import { Gesture, GestureDetector } from 'react-native-gesture-handler'
import Animated, { type SharedValue, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated'
import { isIos } from '../../platform/device/system'
import { wheel } from '../controls/keyboard'

interface ZoomProps {
  children: ReactNode
  /** A press that doesn't zoom. */
  onPress?: () => void
  /** Told when it becomes larger than its frame, and when it fits again or goes: a swipe moves it in between. */
  onZoomChange?: (isZoomed: boolean) => void
}

interface Zoomed extends Omit<ZoomProps, 'onZoomChange'> {
  isZoomed: boolean
  setIsZoomed: (isZoomed: boolean) => void
}

const LARGEST = 10
/** What a double press gives. */
const CLOSE_UP = 3
/** A finger that moves further swipes, and presses nothing. */
const STILL = 12

/** Fills its frame, and can be enlarged by two fingers, a double press or the wheel. */
export function Zoom({ onZoomChange, ...props }: ZoomProps) {
  const [isZoomed, setIsZoomed] = useState(false)
  const tell = useEffectEvent((next: boolean) => onZoomChange?.(next))
  useEffect(() => {
    if (!isZoomed) return
    tell(true)
    return () => tell(false)
  }, [isZoomed])

  const zoomed = { ...props, isZoomed, setIsZoomed }
  return isIos ? <ScrolledZoom {...zoomed} /> : <GestureZoom {...zoomed} />
}

function ScrolledZoom({ children, onPress, setIsZoomed }: Zoomed) {
  const [frame, setFrame] = useState<LayoutRectangle>()
  const tap = Gesture.Tap()
    .runOnJS(true)
    .maxDistance(STILL)
    .onEnd(() => onPress?.())
  return (
    <ScrollView
      maximumZoomScale={LARGEST}
      decelerationRate="fast"
      alwaysBounceVertical={false}
      showsHorizontalScrollIndicator={false}
      showsVerticalScrollIndicator={false}
      scrollEventThrottle={16}
      onScroll={({ nativeEvent }) => setIsZoomed((nativeEvent.zoomScale ?? 1) > 1)}
      onLayout={({ nativeEvent }) => setFrame(nativeEvent.layout)}
      style={styles.fill}
    >
      <GestureDetector gesture={tap}>
        <View style={{ width: frame?.width, height: frame?.height }}>{children}</View>
      </GestureDetector>
    </ScrollView>
  )
}

function GestureZoom({ children, onPress, isZoomed, setIsZoomed }: Zoomed) {
  const [frame, setFrame] = useState({ width: 0, height: 0 })
  const scale = useSharedValue(1)
  const x = useSharedValue(0)
  const y = useSharedValue(0)
  const start = useSharedValue({ scale: 1, x: 0, y: 0 })

  const remember = () => start.set({ scale: scale.get(), x: x.get(), y: y.get() })

  /** No edge of the content comes into the frame. */
  function moveTo(place: SharedValue<number>, wanted: number, side: number) {
    const most = ((scale.get() - 1) * side) / 2
    place.set(Math.min(Math.max(wanted, -most), most))
  }

  function scaleTo(wanted: number) {
    const next = Math.min(Math.max(wanted, 1), LARGEST)
    scale.set(next)
    moveTo(x, x.get(), frame.width)
    moveTo(y, y.get(), frame.height)
    setIsZoomed(next > 1)
  }

  const pinch = Gesture.Pinch()
    .runOnJS(true)
    .onStart(remember)
    .onUpdate((event) => scaleTo(start.get().scale * event.scale))
  const pan = Gesture.Pan()
    .runOnJS(true)
    .enabled(isZoomed)
    .onStart(remember)
    .onUpdate(({ translationX, translationY }) => {
      moveTo(x, start.get().x + translationX, frame.width)
      moveTo(y, start.get().y + translationY, frame.height)
    })
  const doublePress = Gesture.Tap()
    .runOnJS(true)
    .numberOfTaps(2)
    .maxDistance(STILL)
    .onEnd((point) => {
      if (isZoomed) {
        for (const [value, rest] of [
          [scale, 1],
          [x, 0],
          [y, 0],
        ] as const)
          value.set(withTiming(rest))
        setIsZoomed(false)
        return
      }
      // What was pressed stays under the finger.
      scale.set(withTiming(CLOSE_UP))
      x.set(withTiming((frame.width / 2 - point.x) * (CLOSE_UP - 1)))
      y.set(withTiming((frame.height / 2 - point.y) * (CLOSE_UP - 1)))
      setIsZoomed(true)
    })
  const press = Gesture.Tap()
    .runOnJS(true)
    .maxDistance(STILL)
    .onEnd(() => onPress?.())
  const gesture = Gesture.Simultaneous(pinch, pan, Gesture.Exclusive(doublePress, press))

  const zoomed = useAnimatedStyle(() => ({
    transform: [{ translateX: x.get() }, { translateY: y.get() }, { scale: scale.get() }],
  }))

  return (
    <GestureDetector gesture={gesture} touchAction={isZoomed ? 'none' : 'pan-x'}>
      <View
        {...wheel((turn) => scaleTo(scale.get() * Math.exp(-turn / 300)))}
        onLayout={({ nativeEvent }) => setFrame(nativeEvent.layout)}
        style={[styles.fill, styles.frame]}
      >
        <Animated.View style={[styles.fill, zoomed]}>{children}</Animated.View>
      </View>
    </GestureDetector>
  )
}

const styles = StyleSheet.create({ fill: { flex: 1 }, frame: { overflow: 'hidden' } })
