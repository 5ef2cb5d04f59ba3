import { useRoute } from '@react-navigation/native'
import { useTranslation } from 'react-i18next'
import { StyleSheet } from 'react-native'
import { ScreenWithHeaderNoScroll, ZelText } from '../kit'

/** Stands in for the screens that are still to come. */
export function NotThereYet() {
  const { name } = useRoute()
  const { t } = useTranslation()
  return (
    <ScreenWithHeaderNoScroll title={name.replace(/(?<=[a-z])(?=[A-Z])/g, ' ')}>
      <ZelText style={styles.text}>{t('notThereYet')}</ZelText>
    </ScreenWithHeaderNoScroll>
  )
}

const styles = StyleSheet.create({
  text: { padding: 20, fontSize: 16, lineHeight: 24, textAlign: 'center' },
})
