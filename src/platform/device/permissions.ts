import { Camera } from 'expo-camera'
import {
  getPermissionsAsync,
  type GranularPermission,
  type PermissionResponse,
  requestPermissionsAsync,
} from 'expo-media-library/legacy'
import { Linking } from 'react-native'
import type { Permissions, PermissionState } from './permissionsTypes'
import { isIos } from './system'

const PHOTOS: GranularPermission[] = ['photo']

export const permissions: Permissions = {
  camera: {
    look: async () => stateOf(await Camera.getCameraPermissionsAsync()),
    ask: async () => stateOf(await Camera.requestCameraPermissionsAsync()),
  },
  photos: {
    look: async () => stateOf(await getPermissionsAsync(false, PHOTOS)),
    ask: async () => stateOf(await requestPermissionsAsync(false, PHOTOS)),
  },
  openSettings: Linking.openSettings,
}

/**
 * Converts the library's answer. Access to selected photos only doesn't count as granted. Android can then ask the user
 * again. iOS can't, so there the permission counts as blocked.
 */
function stateOf({ granted, canAskAgain, accessPrivileges }: PermissionResponse): PermissionState {
  const isLimited = accessPrivileges === 'limited'
  if (granted && !isLimited) return 'granted'
  return (isLimited ? !isIos : canAskAgain) ? 'refused' : 'blocked'
}
