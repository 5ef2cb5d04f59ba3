/** What is refused can be asked for again; what is blocked can only be allowed in the device's settings. */
export type PermissionState = 'granted' | 'refused' | 'blocked'

interface Permission {
  look(): Promise<PermissionState>
  /** Shows the device's question, unless it has been answered for good. */
  ask(): Promise<PermissionState>
}

export interface Permissions {
  camera: Permission
  photos: Permission
  /** The application's page in the settings of the device. */
  openSettings(): Promise<void>
}
