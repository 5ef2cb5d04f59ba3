import { type DimensionValue, StyleSheet, useWindowDimensions, View } from 'react-native'
import { ZelText } from '../../../kit'
import { isLandscapeMode } from '../../../kit/displayHelpers'
import type { PhotoRecord } from '../../../repositories/pictures'
import { useIsWatermarkingEnabled, useUser } from '../../../store/accessors'
import type { PictureSize } from './useImageStyle'

interface TemporaryWatermarkProps extends PictureSize {
  picture: Pick<PhotoRecord, 'upload' | 'uploaded_not_downloaded'>
}

/**
 * Draws the user's name over a photo from this device. The file on the device has no watermark until the server's copy
 * replaces it.
 */
export function TemporaryWatermark({ picture, width, height }: TemporaryWatermarkProps) {
  const isWatermarking = useIsWatermarkingEnabled()
  const { first_name, last_name, id } = useUser()
  const window = useWindowDimensions()
  if (!isWatermarking || !(picture.upload || picture.uploaded_not_downloaded)) return null

  const text = `${first_name} ${last_name}-${id}`
  const fontSize = (window.width / text.length - 2) * 2
  const isLandscape = isLandscapeMode(window)
  return (
    <View style={styles.cover} aria-hidden>
      {placesOf({ width, height }, isLandscape).map((top) => (
        <ZelText
          key={String(top)}
          numberOfLines={1}
          style={[styles.name, { top, fontSize }, isLandscape && styles.inset]}
        >
          {text}
        </ZelText>
      ))}
    </View>
  )
}

function placesOf({ width, height }: PictureSize, isLandscape: boolean): DimensionValue[] {
  if (isLandscape) return ['10%', '45%', '80%']
  if (height > width) return ['20%', '45%', '70%']
  return width > height ? ['25%', '40%'] : ['20%', '40%']
}

const styles = StyleSheet.create({
  cover: { ...StyleSheet.absoluteFill, overflow: 'hidden', pointerEvents: 'none' },
  name: {
    position: 'absolute',
    color: 'rgba(255, 255, 255, 0.2)',
    textShadowColor: 'rgba(0, 0, 0, 0.3)',
    textShadowRadius: 3,
    transform: [{ rotate: '-10deg' }],
  },
  inset: { left: '35%' },
})
