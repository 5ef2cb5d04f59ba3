export interface SettingRoutes {
  home: {
    Settings: undefined
    SyncingStatus: undefined
    WorkOfflineSetting: undefined
    PhotoSyncingSetting: undefined
    TouchIDSetting: { biometricType: 'face' | 'fingerprint' | 'biometrics' }
    DateFormatSetting: undefined
    AboutSetting: undefined
    Help: undefined
  }
}
