import type { BarcodeType } from 'expo-camera'
import type { Ref } from 'react'
import type { PickedPicture } from './photoLibraryTypes'

export interface CameraHandle {
  /**
   * Takes what the camera sees now, also while former photos are still being stored. The photo lies in a temporary place: see
   * `forget` of the photo library.
   */
  takePicture(): Promise<PickedPicture>
}

/** Whether the user, or else the device, is the reason that there is no picture. */
export type CameraFailure = 'refused' | 'missing'

export interface CameraProps {
  ref?: Ref<CameraHandle>
  facing?: 'back' | 'front'
  flash?: 'off' | 'auto' | 'on'
  /** Whether a photo can be taken from now on. */
  onReady?: (isReady: boolean) => void
  onFailure: (failure: CameraFailure) => void
  /** Has the camera read barcodes. Told again and again while it sees one. */
  onCode?: (code: string) => void
}

/** Every kind that the camera knows. The browser's reads none that isn't named. */
export const barcodeTypes: BarcodeType[] = [
  'aztec',
  'codabar',
  'code128',
  'code39',
  'code93',
  'datamatrix',
  'ean13',
  'ean8',
  'itf14',
  'pdf417',
  'qr',
  'upc_a',
  'upc_e',
]
