import { StyleSheet, View } from 'react-native'
import { useTranslation } from 'react-i18next'
import { CharacterNumber, RecordView } from '../../../cards'
import type { LookKind, ShownLook } from '../../../cards/looks/lookKinds'
import { ZelHeader } from '../../../kit'
import { useSelectedProductionIds } from '../../../store/accessors'
import { useReading } from '../../../store/useReading'
import { ChangeItems } from './ChangeItems'
import { LookDetails } from './LookDetails'
import { LookGallery } from './LookGallery'
import { LookInfo } from './LookInfo'
import { LookScenes } from './LookScenes'

/** What the pages of a change or look are given. */
export interface LookPageProps {
  kind: LookKind
  look: ShownLook
}

/** A costume change, a hair look or a makeup look, and steps through those of the selected episodes. */
export function LookViewScreen({ kind }: { kind: LookKind }) {
  const { t } = useTranslation()
  const productionIds = useSelectedProductionIds()
  const { latest: looks = [] } = useReading(() => kind.readInOrder(productionIds), [productionIds])
  const tab = (key: number, name: 'details' | 'items' | 'moreInfo' | 'scenes' | 'gallery') => ({
    key: String(key),
    title: t(`screens.changeLookView.${name}.title`),
  })
  return (
    <RecordView
      // The three call their id differently, and the compiler would take none for it.
      view={kind.view as 'ChangeView'}
      ids={looks.map(({ id }) => id)}
      read={kind.readForView}
      title={(look) => <ChangeLookFooterTitle kind={kind} look={look} />}
      tabs={[
        { ...tab(1, 'details'), contentElement: LookDetails },
        kind.department === 'CM'
          ? { ...tab(2, 'items'), contentElement: ChangeItems }
          : { ...tab(2, 'moreInfo'), contentElement: LookInfo },
        { ...tab(3, 'scenes'), contentElement: LookScenes },
        { ...tab(4, 'gallery'), contentElement: LookGallery },
      ]}
      pageProps={(look) => ({ kind, look })}
      colors={kind.colors}
    />
  )
}

/** "CHANGE 12A" and whose it is. */
function ChangeLookFooterTitle({ kind, look }: LookPageProps) {
  const { t } = useTranslation()
  const { first_name, is_primary, char_num, prod_num } = look
  return (
    <View style={styles.title}>
      <ZelHeader role="heading" numberOfLines={1} style={styles.name}>
        {kind.viewTitle(look.change_num)}
      </ZelHeader>
      <View style={styles.whose}>
        {Boolean(is_primary) && <CharacterNumber charNum={char_num} />}
        <ZelHeader numberOfLines={1} style={styles.character}>
          {first_name}
        </ZelHeader>
        {prod_num && <ZelHeader>{`  ${t('abbreviations.episode').toUpperCase()} ${prod_num}`}</ZelHeader>}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  title: { flex: 1, alignItems: 'center' },
  name: { fontSize: 20 },
  whose: { flexDirection: 'row', alignItems: 'center' },
  character: { flexShrink: 1 },
})
