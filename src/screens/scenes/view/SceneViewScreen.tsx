import { useRoute } from '@react-navigation/native'
import { StyleSheet, View } from 'react-native'
import { useTranslation } from 'react-i18next'
import { RecordView } from '../../../cards'
import { ZelHeader, ZelText } from '../../../kit'
import type { ViewRoutes } from '../../../routes'
import type { DepartmentAbbrev } from '../../../entities/departments/departmentList'
import { getSceneById, type SceneRecord } from '../../../repositories/scenes'
import { useAppSelector, useSelectedDepartments } from '../../../store/accessors'
import { SceneViewTabs } from '../../../store/choices/viewChoices'
import { FOOTER_COLOR_SCENE, TAB_SCENE } from '../../../text/colours'
import { joined } from '../../../text/joined'
import { SceneViewBackgrounds } from './SceneViewBackgrounds'
import { SceneViewDetails } from './SceneViewDetails'
import { SceneViewGallery } from './SceneViewGallery'
import { SceneViewPrincipals } from './SceneViewPrincipals'
import { SceneViewProps } from './SceneViewProps'
import { SceneViewSets } from './SceneViewSets'

/** A scene, and steps through the list from which it was opened. */
export function SceneViewScreen() {
  const { isFiltered, found } = useRoute().params as ViewRoutes['SceneView']
  const listed = useAppSelector(({ sceneIndex }) => (isFiltered ? sceneIndex.filteredIds : sceneIndex.ids))
  return (
    <RecordView
      view="SceneView"
      ids={found ?? listed}
      read={getSceneById}
      title={(scene) => <SceneFooterTitle scene={scene} />}
      tabs={useSceneTabs()}
      pageProps={(scene) => ({ scene })}
      colors={{ line: FOOTER_COLOR_SCENE, tab: TAB_SCENE }}
    />
  )
}

/** In the order in which they stand. */
const TABS = [
  { tab: SceneViewTabs.Details, title: 'sceneViewScreen.details.title', contentElement: SceneViewDetails },
  { tab: SceneViewTabs.Principals, title: 'sceneViewScreen.principals.title', contentElement: SceneViewPrincipals },
  { tab: SceneViewTabs.Background, title: 'sceneViewScreen.background.title', contentElement: SceneViewBackgrounds },
  { tab: SceneViewTabs.Props, title: 'sceneViewScreen.props.title', contentElement: SceneViewProps },
  { tab: SceneViewTabs.Sets, title: 'sceneViewScreen.sets.title', contentElement: SceneViewSets },
  { tab: SceneViewTabs.Gallery, title: 'sceneViewScreen.gallery.title', contentElement: SceneViewGallery },
] as const

function isOffered(tab: SceneViewTabs, departments: readonly DepartmentAbbrev[]) {
  if (tab === SceneViewTabs.Props) return departments.includes('PR')
  if (tab === SceneViewTabs.Sets) return departments.includes('SET')
  if (tab === SceneViewTabs.Gallery) return departments.join() !== 'SET'
  return true
}

function useSceneTabs() {
  const { t } = useTranslation()
  const departments = useSelectedDepartments()
  return TABS.filter(({ tab }) => isOffered(tab, departments)).map(({ tab, title, contentElement }) => ({
    key: String(tab),
    title: t(title),
    contentElement,
  }))
}

function SceneFooterTitle({ scene }: { scene: SceneRecord }) {
  const { t } = useTranslation()
  const place = joined(' ', scene.intExt, scene.location).toUpperCase()
  return (
    <View style={styles.title}>
      <ZelHeader role="heading" numberOfLines={1} style={styles.number}>
        {t('sceneViewScreen.title', { number: scene.scene_number }).toUpperCase()}
      </ZelHeader>
      {Boolean(place) && (
        <ZelText numberOfLines={1} style={styles.place}>
          {place}
        </ZelText>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  title: { flex: 1, alignItems: 'center' },
  number: { fontSize: 16 },
  place: { fontSize: 13, textAlign: 'center' },
})
