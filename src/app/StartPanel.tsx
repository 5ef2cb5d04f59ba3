import { StyleSheet, View } from 'react-native'
import { useTranslation } from 'react-i18next'
import { ErrorPanel, RotatingLogo, ZelHeader, ZelText } from '../kit'
import { GRAY_BACKGROUND } from '../text/colours'

interface Props {
  state: 'opening' | 'waiting' | 'failed'
  onReload: () => void
}

/** Stands in for the application while its database is closed. */
export function StartPanel({ state, onReload }: Props) {
  const { t } = useTranslation()
  if (state === 'failed') return <ErrorPanel onReload={onReload} />
  return (
    <View style={styles.page} aria-live="polite">
      <RotatingLogo rotating size={80} />
      {state === 'waiting' && (
        <>
          <ZelHeader role="heading" style={styles.title}>
            {t('otherTab.title')}
          </ZelHeader>
          <ZelText style={styles.text}>{t('otherTab.message')}</ZelText>
        </>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  page: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 30, backgroundColor: GRAY_BACKGROUND },
  title: { marginTop: 40, fontSize: 24, textAlign: 'center' },
  text: { maxWidth: 480, marginTop: 12, fontSize: 16, lineHeight: 24, textAlign: 'center' },
})
