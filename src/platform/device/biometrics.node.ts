import type { Biometrics } from './biometricsTypes'

export const biometrics: Biometrics = {
  getType: async () => 'none',
  check: async () => false,
}
