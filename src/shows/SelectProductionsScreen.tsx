import { type RouteProp, useRoute } from '@react-navigation/native'
import { useState } from 'react'
import { StyleSheet } from 'react-native'
import { useTranslation } from 'react-i18next'
import { BlueScreen, Header } from '../kit'
import type { OnboardingRoutes } from '../kit/routes'
import { WHITE } from '../text/colours'
import { ConfirmButton } from './ConfirmButton'
import { ProductionList } from './ProductionList'
import { TitledList } from './TitledList'
import { useHandleSelectEpisodic } from './useSelectEpisodic'

/** The episodes of a series on which the user works. */
export function SelectProductionsScreen() {
  const { t } = useTranslation()
  const { episodicId } = useRoute<RouteProp<OnboardingRoutes, 'SelectProductions'>>().params
  const [chosen, setChosen] = useState<number[]>([])
  const handleSelect = useHandleSelectEpisodic()
  return (
    <BlueScreen
      header={<Header leftIconColor={WHITE} style={styles.header} />}
      footer={
        <ConfirmButton onBlue isShown={chosen.length > 0} onPress={() => handleSelect(episodicId, chosen)}>
          {t('screens.selectProductions.confirm')}
        </ConfirmButton>
      }
      contentContainerStyle={null}
    >
      <TitledList title={t('screens.selectProductions.title')}>
        <ProductionList episodicId={episodicId} chosen={chosen} onChange={setChosen} />
      </TitledList>
    </BlueScreen>
  )
}

const styles = StyleSheet.create({ header: { paddingHorizontal: 20 } })
