import { StyleSheet, View } from 'react-native'
import { useTranslation } from 'react-i18next'
import { RecordView } from '../../../cards'
import { ZelHeader, ZelText } from '../../../kit'
import { getSetById, getSetIdsByProdIds } from '../../../repositories/sets'
import { useSelectedProductionIds } from '../../../store/accessors'
import { useReading } from '../../../store/useReading'
import { FOOTER_COLOR_SET, TAB_SET } from '../../../text/colours'
import { joined } from '../../../text/joined'
import { INT_EXT } from '../../../text/sceneTexts'
import { SetViewDetails } from './SetViewDetails'
import { SetViewGallery, SetViewScenes, SetViewSetPieces } from './SetViewTabs'

export interface SetPageProps {
  set: NonNullable<Awaited<ReturnType<typeof getSetById>>>
}

/** A set, and steps through those of the selected episodes. */
export function SetViewScreen() {
  const { t } = useTranslation()
  const productionIds = useSelectedProductionIds()
  const { latest: ids } = useReading(() => getSetIdsByProdIds(productionIds), [productionIds])
  return (
    <RecordView
      view="SetView"
      ids={ids ?? []}
      read={getSetById}
      title={(set) => <SetFooterTitle set={set} />}
      tabs={[
        { key: '1', title: t('screens.setView.details.title'), contentElement: SetViewDetails },
        { key: '2', title: t('screens.setView.setPieces.title'), contentElement: SetViewSetPieces },
        { key: '3', title: t('screens.setView.scenes.title'), contentElement: SetViewScenes },
        { key: '4', title: t('screens.setView.gallery.title'), contentElement: SetViewGallery },
      ]}
      pageProps={(set) => ({ set })}
      colors={{ line: FOOTER_COLOR_SET, tab: TAB_SET }}
    />
  )
}

/** "SET 12" above "INT KITCHEN" */
function SetFooterTitle({ set: { number, int_ext, name } }: SetPageProps) {
  const { t } = useTranslation()
  return (
    <View style={styles.title}>
      <ZelHeader role="heading" numberOfLines={1} style={styles.number}>
        {joined(' ', t('entity.set'), number).toUpperCase()}
      </ZelHeader>
      <ZelText numberOfLines={1} style={styles.place}>
        {joined(' ', INT_EXT[int_ext ?? 0], name).toUpperCase()}
      </ZelText>
    </View>
  )
}

const styles = StyleSheet.create({
  title: { flex: 1, alignItems: 'center' },
  number: { fontSize: 16 },
  place: { fontSize: 13, textAlign: 'center' },
})
