import { nativeApplicationVersion, nativeBuildVersion } from 'expo-application'
import { deviceType, DeviceType, modelId, modelName, osName, osVersion } from 'expo-device'
import { PixelRatio } from 'react-native'
import { appConfig } from './appConfig'
import { getDeviceId } from './deviceId'

/** Tests replace them. */
export const deviceFacts = {
  appVersion: nativeApplicationVersion ?? appConfig.version ?? '',
  buildNumber: nativeBuildVersion ?? '',
  system: osName ?? '',
  systemVersion: osVersion ?? '',
  model: String(modelId ?? modelName ?? ''),
  isTablet: deviceType === DeviceType.TABLET,
  /** 1 for texts of normal size. */
  getFontScale: () => PixelRatio.getFontScale(),
  getUniqueId: getDeviceId,
}
