/** How the device knows its owner; "biometrics" stands for several ways, and for rare ones. */
export type BiometricType = 'none' | 'fingerprint' | 'face' | 'biometrics'

/** Tests replace its functions. */
export interface Biometrics {
  getType(): Promise<BiometricType>
  /** Asks for finger or face, and tells whether it was the owner's. */
  check(): Promise<boolean>
}
