import { useTranslation } from 'react-i18next'
import { InventorySectionList, pictureMapOf, sceneTagOf } from '../../../cards'
import { useNavigate } from '../../../routes/useNavigate'
import { captureException } from '../../../platform/reporting/errorReporting'
import { episodicPropService } from '../../../repositories/inventory'
import { getPicturesByEpPropIds } from '../../../repositories/pictures'
import type { SceneRecord } from '../../../repositories/scenes'
import { SceneViewTabs } from '../../../store/choices/viewChoices'
import { useReading } from '../../../store/useReading'

/** The props of a scene that none of its characters uses. */
export function SceneViewProps({ scene }: { scene: SceneRecord }) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { answer } = useReading(() => readProps(scene.api_id), [scene.api_id])
  if (!answer) return null

  const tab = SceneViewTabs.Props
  return (
    <InventorySectionList
      department="PR"
      addButtonText={t('actions.addNewProp').toUpperCase()}
      onAddButtonPress={() => navigate('PropSceneForm', { scene, tab, hideExistingProps: true })}
      addExistingButtonText={t('actions.addExistingProp').toUpperCase()}
      onAddExistingButtonPress={() => navigate('AddPropsToSceneForm', { scene })}
      sections={[
        {
          key: 'episodicProps',
          data: [answer.props],
          title: t('sceneViewScreen.props.title'),
          department: 'PR',
          pictureTags: [sceneTagOf(scene)],
          onRowPress: ({ use_notes, ...epProp }) => navigate('PropSceneForm', { scene, epProp, tab }),
        },
      ]}
      pictureMap={answer.pictureMap}
      listEmptyText={t('placeholder.sceneProps').toUpperCase()}
      isSceneOmitted={Boolean(scene.omit)}
    />
  )
}

async function readProps(sceneId: number) {
  const props = await episodicPropService.getPropsForScene(sceneId)
  return { props, pictureMap: pictureMapOf(await getPicturesForSceneViewProps(props), 'episodic_prop_id') }
}

/** The props are of use without them. */
async function getPicturesForSceneViewProps(props: readonly { id: string }[]) {
  try {
    return await getPicturesByEpPropIds(props.map(({ id }) => id))
  } catch (error) {
    captureException(error)
    return []
  }
}
