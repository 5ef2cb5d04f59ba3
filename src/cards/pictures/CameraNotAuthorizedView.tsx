import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { useTranslation } from 'react-i18next'
import { Header, Screen, TextButton, ZelText } from '../../kit'
import { GRAY_LIGHT } from '../../text/colours'

interface Props {
  onClose: () => void
  buttonText: string
  onPressButton: () => void
  otherWay?: ReactNode
  /** Where there is one above already. */
  shouldHideHeaderView?: boolean
}

/** In place of the camera's picture while the user hasn't allowed it. */
export function CameraNotAuthorizedView(props: Props) {
  const { onClose, buttonText, onPressButton, otherWay, shouldHideHeaderView } = props
  const { t } = useTranslation()
  return (
    <Screen
      backgroundColor={GRAY_LIGHT}
      contentContainerStyle={null}
      header={!shouldHideHeaderView && <Header onHeaderLeftPress={onClose} style={styles.header} />}
    >
      <View style={styles.message}>
        <ZelText style={styles.text}>{t('camera.unauthorizedCamera.message')}</ZelText>
        <TextButton onPress={onPressButton}>{buttonText}</TextButton>
        {otherWay}
      </View>
    </Screen>
  )
}

const styles = StyleSheet.create({
  header: { paddingHorizontal: 20 },
  message: { flex: 1, justifyContent: 'center', gap: 30, padding: 30 },
  text: { fontSize: 18, lineHeight: 26, textAlign: 'center' },
})
