import { nativeApplicationVersion } from 'expo-application'
import { modelId, modelName, osName, osVersion } from 'expo-device'
import { appConfig } from '../appConfig'
import { getDeviceId } from './deviceId'

/** Tests replace them. */
export const deviceFacts = {
  appVersion: nativeApplicationVersion ?? appConfig.version ?? '',
  system: osName ?? '',
  systemVersion: osVersion ?? '',
  model: String(modelId ?? modelName ?? ''),
  getUniqueId: getDeviceId,
}
