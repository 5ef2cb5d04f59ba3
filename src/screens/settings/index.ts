import type { ScreensOf } from '../../kit/createStack'
import type { SettingRoutes } from '../../routes/settings'
import { AboutSettingScreen } from './AboutSettingScreen'
import { HelpScreen } from './HelpScreen'
import {
  DateFormatSettingScreen,
  PhotoSyncingSettingScreen,
  TouchIDSettingScreen,
  WorkOfflineSettingScreen,
} from './settingScreens'
import { SettingsScreen } from './SettingsScreen'
import { SyncingStatusScreen } from './SyncingStatusScreen'

export { HelpScreen }

export const settingScreens: ScreensOf<SettingRoutes> = {
  home: {
    Settings: SettingsScreen,
    SyncingStatus: SyncingStatusScreen,
    WorkOfflineSetting: WorkOfflineSettingScreen,
    PhotoSyncingSetting: PhotoSyncingSettingScreen,
    TouchIDSetting: TouchIDSettingScreen,
    DateFormatSetting: DateFormatSettingScreen,
    AboutSetting: AboutSettingScreen,
    Help: HelpScreen,
  },
}
