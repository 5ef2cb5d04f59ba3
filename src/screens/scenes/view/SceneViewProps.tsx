import { t } from '../../../text/i18n'
import { InventorySectionList, withPictures } from '../../../cards'
import { sceneTagOf } from '../../../cards/pictureTags'
import { toNamedScene } from '../../../routes/scenes'
import { useNavigate } from '../../../routes/useNavigate'
import { episodicPropService } from '../../../repositories/inventory'
import type { SceneRecord } from '../../../repositories/scenes'
import { SceneViewTabs } from '../../../store/choices/viewChoices'
import { useReading } from '../../../store/useReading'

/** The props of a scene that none of its characters uses. */
export function SceneViewProps({ scene }: { scene: SceneRecord }) {
  const navigate = useNavigate()
  const { answer } = useReading(
    async () => withPictures('PR', await episodicPropService.getPropsForScene(scene.api_id)),
    [scene.api_id],
  )
  if (!answer) return null

  const tab = SceneViewTabs.Props
  return (
    <InventorySectionList
      department="PR"
      addButtonText={t('actions.addNewProp')}
      onAddButtonPress={() => navigate('PropSceneForm', { scene: toNamedScene(scene), tab, hideExistingProps: true })}
      addExistingButtonText={t('actions.addExistingProp')}
      onAddExistingButtonPress={() => navigate('AddPropsToSceneForm', { scene: toNamedScene(scene) })}
      sections={[
        {
          key: 'episodicProps',
          data: [answer.rows],
          title: t('sceneViewScreen.props.title'),
          department: 'PR',
          pictureTags: [sceneTagOf(scene)],
          onRowPress: (epProp) => navigate('PropSceneForm', { scene: toNamedScene(scene), epProp, tab }),
        },
      ]}
      pictureMap={answer.pictureMap}
      listEmptyText={t('placeholder.sceneProps')}
      isSceneOmitted={Boolean(scene.omit)}
    />
  )
}
