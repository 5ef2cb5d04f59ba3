import { type ReactNode, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { useTranslation } from 'react-i18next'
import { Icon, ZelText } from '../../kit'
import { Camera } from '../../platform/device/Camera'
import type { CameraFailure, CameraProps } from '../../platform/device/cameraTypes'
import { WHITE } from '../../text/colours'
import { CameraNotAuthorizedView } from './CameraNotAuthorizedView'

interface Props extends Omit<CameraProps, 'onReady' | 'onFailure'> {
  onClose: () => void
  /** What can be done without a picture. */
  otherWay?: ReactNode
  /** Lies above the picture. */
  children: (isReady: boolean) => ReactNode
}

/** What the camera sees, or why it sees nothing. */
export function CameraPreview({ onClose, otherWay, children, ...props }: Props) {
  const { t } = useTranslation()
  const [isReady, setIsReady] = useState(false)
  const [failure, setFailure] = useState<CameraFailure>()

  // Only the browser refuses it here. It asks again when the camera starts anew.
  if (failure === 'refused') {
    return (
      <CameraNotAuthorizedView
        shouldHideHeaderView
        onClose={onClose}
        buttonText={t('camera.unauthorizedCamera.action')}
        onPressButton={() => setFailure(undefined)}
        otherWay={otherWay}
      />
    )
  }
  if (failure) {
    return (
      <View style={styles.missing}>
        <Icon name="camera" size={48} color={WHITE} />
        <ZelText style={styles.text}>{t('camera.missing')}</ZelText>
        {otherWay}
      </View>
    )
  }
  return (
    <>
      <Camera {...props} onReady={setIsReady} onFailure={setFailure} />
      {children(isReady)}
    </>
  )
}

const styles = StyleSheet.create({
  missing: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 20, padding: 30 },
  text: { maxWidth: 400, fontSize: 18, lineHeight: 26, textAlign: 'center', color: WHITE },
})
