const Waiting = () => null
export {
  Waiting as AboutSettingScreen,
  Waiting as DateFormatSettingScreen,
  Waiting as HelpScreen,
  Waiting as PhotoSyncingSettingScreen,
  Waiting as SettingsScreen,
  Waiting as SyncingStatusScreen,
  Waiting as TouchIDSettingScreen,
  Waiting as WorkOfflineSettingScreen,
}
