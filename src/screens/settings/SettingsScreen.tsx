import { StyleSheet } from 'react-native'
import { Menu, MenuButton, ScreenWithFixedHeader, TextButton } from '../../kit'
import { useNavigate } from '../../routes/useNavigate'
import { isForUsers } from '../../platform/buildSettings'
import { useUserSelectedEnvironment } from '../../store/accessors'
import { useBiometricType } from '../../store/useBiometricType'
import { systemContext, t } from '../../text/i18n'

export function SettingsScreen() {
  const navigate = useNavigate()
  const biometricType = useBiometricType()
  const environment = useUserSelectedEnvironment()
  return (
    <ScreenWithFixedHeader
      title={t('screens.settings.title')}
      shouldAlwaysScroll
      contentContainerStyle={styles.content}
    >
      <Menu>
        <MenuButton
          icon="episodes"
          text={t('screens.settings.productions')}
          onPress={() => navigate('SwitchEpisodic')}
        />
        <MenuButton
          icon="albums"
          text={t('screens.settings.departments')}
          onPress={() => navigate('SwitchDepartments')}
        />
        <MenuButton
          icon="offline"
          text={t('screens.settings.offline')}
          onPress={() => navigate('WorkOfflineSetting')}
        />
        <MenuButton icon="photo" text={t('screens.settings.photo')} onPress={() => navigate('PhotoSyncingSetting')} />
        {biometricType !== 'none' && (
          <MenuButton
            icon="lock"
            text={t(`screens.settings.${biometricType}`, systemContext)}
            onPress={() => navigate('TouchIDSetting', { biometricType })}
          />
        )}
        <MenuButton icon="calendar" text={t('screens.settings.date')} onPress={() => navigate('DateFormatSetting')} />
        <MenuButton icon="info" text={t('screens.settings.about')} onPress={() => navigate('AboutSetting')} />
        {!isForUsers() && <MenuButton icon="settings" text={environment} />}
      </Menu>
      <TextButton onPress={() => navigate('SignOut')} style={styles.logout}>
        {t('screens.mainMenu.logout').toUpperCase()}
      </TextButton>
    </ScreenWithFixedHeader>
  )
}

const styles = StyleSheet.create({
  content: { paddingTop: 10 },
  logout: { marginTop: 20 },
})
