import { useEffect, useState } from 'react'
import { Image, type ImageStyle, useWindowDimensions } from 'react-native'
import { captureException } from '../../../platform/reporting/errorReporting'

export interface PictureSize {
  width: number
  height: number
}

/**
 * Returns the size of an image, and its style. In a portrait window, the style moves a landscape image up, so that the
 * details panel covers less of it.
 */
export function useImageStyle(address: string | undefined): { style: ImageStyle; size: PictureSize | undefined } {
  const window = useWindowDimensions()
  const [known, setKnown] = useState<PictureSize & { address: string }>()

  useEffect(() => {
    if (!address) return
    let isWanted = true
    Image.getSize(
      address,
      (width, height) => isWanted && setKnown({ address, width, height }),
      (error) => isWanted && captureException(error),
    )
    return () => {
      isWanted = false
    }
  }, [address])

  const size = known?.address === address ? known : undefined
  const isRaised = window.height > window.width && (!size || size.height <= size.width)
  return { style: isRaised ? { transform: [{ translateY: '-15%' }] } : {}, size }
}
