import { useNavigation } from '@react-navigation/native'
import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { useTranslation } from 'react-i18next'
import { BlueScreen, SaveButton, TextButton, ZelHeader, ZelText } from '../kit'
import { useAppDispatch } from '../store/accessors'
import { captureException } from '../database/errorReporting'
import { logout } from '../sync/auth'
import { BLUE, WHITE } from '../text/colours'

export function SignOutScreen() {
  const { t } = useTranslation()
  const { goBack } = useNavigation()
  const dispatch = useAppDispatch()
  const [isLeaving, setIsLeaving] = useState(false)

  /** A sync that runs ends by itself. */
  async function leave() {
    setIsLeaving(true)
    const [error] = await dispatch(logout())
    if (!error) return
    captureException(error)
    setIsLeaving(false)
  }

  return (
    <BlueScreen scroll contentContainerStyle={styles.content}>
      <View>
        <ZelHeader role="heading" aria-level={1} style={styles.title}>
          {t('screens.logout.title')}
        </ZelHeader>
        <ZelText style={styles.text}>{t('screens.logout.body')}</ZelText>
      </View>
      <View style={styles.buttons}>
        <SaveButton
          isLoading={isLeaving}
          loadingIndicatorColor={BLUE}
          onPress={leave}
          style={styles.white}
          textStyle={styles.blueText}
        >
          {t('screens.logout.logout').toUpperCase()}
        </SaveButton>
        <TextButton onPress={goBack} style={styles.outlined} textStyle={styles.whiteText}>
          {t('screens.logout.cancel').toUpperCase()}
        </TextButton>
      </View>
    </BlueScreen>
  )
}

const styles = StyleSheet.create({
  content: { justifyContent: 'space-between', gap: 40, padding: 20, paddingTop: 70 },
  title: { marginBottom: 24, fontSize: 32, color: WHITE },
  text: { fontSize: 18, lineHeight: 27, color: WHITE },
  buttons: { gap: 16 },
  white: { backgroundColor: WHITE, borderColor: WHITE },
  blueText: { color: BLUE },
  outlined: { borderColor: WHITE },
  whiteText: { color: WHITE },
})
