import {
  authenticateAsync,
  AuthenticationType,
  isEnrolledAsync,
  supportedAuthenticationTypesAsync,
} from 'expo-local-authentication'
import type { Biometrics } from './biometricsTypes'

const types = {
  [AuthenticationType.FINGERPRINT]: 'fingerprint',
  [AuthenticationType.FACIAL_RECOGNITION]: 'face',
  [AuthenticationType.IRIS]: 'biometrics',
} as const

export const biometrics: Biometrics = {
  async getType() {
    if (!(await isEnrolledAsync())) return 'none'
    const [type, another] = await supportedAuthenticationTypesAsync()
    if (!type) return 'none'
    return another ? 'biometrics' : types[type]
  },
  check: async () => (await authenticateAsync()).success,
}
