import { useEffect, useState } from 'react'
import { captureException } from '../platform/errorReporting'
import { biometrics } from '../platform/biometrics'
import type { BiometricType } from '../platform/biometricsTypes'

/** "none" also until the device has answered. */
export function useBiometricType(): BiometricType {
  const [type, setType] = useState<BiometricType>('none')
  useEffect(() => {
    biometrics.getType().then(setType, captureException)
  }, [])
  return type
}
