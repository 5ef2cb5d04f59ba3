import { StyleSheet, View } from 'react-native'
import { t } from '../../text/i18n'
import { type SceneCharacter, toNamedScene } from '../../routes/scenes'
import { useNavigate } from '../../routes/useNavigate'
import type { PropInScene, SceneRecord } from '../../repositories/scenes'
import { useSceneRights } from '../../store/rights'
import { AddRow } from '../AddRow'
import { Placeholder } from '../Placeholder'
import { EntityPreview } from './EntityPreview'
import { propCameraOf } from './propCamera'

interface PropScenePreviewListProps {
  char: SceneCharacter
  scene: SceneRecord
  propScenes?: readonly PropInScene[]
  displayRowButton?: boolean
}

/** The props that a character uses in a scene, one below the other with their notes. */
export function PropScenePreviewList({ char, scene, propScenes = [], displayRowButton }: PropScenePreviewListProps) {
  const navigate = useNavigate()
  const canEdit = useSceneRights(scene).PR
  return (
    <View>
      {displayRowButton && canEdit && (
        <View style={styles.buttons}>
          <AddRow
            buttons={[
              [
                t('actions.addNewProp'),
                () => navigate('PropSceneForm', { char, scene: toNamedScene(scene), hideExistingProps: true }),
              ],
              [
                t('actions.addExistingProp'),
                () => navigate('AddPropsToCharacterSceneForm', { char, scene: toNamedScene(scene) }),
              ],
            ]}
          />
        </View>
      )}
      {propScenes.length === 0 && <Placeholder message={t('placeholder.sceneCharacterProps')} />}
      {propScenes.map((propScene) => {
        const { id, episodicProp } = propScene
        const open = () => navigate('PropSceneForm', { epProp: episodicProp, char, scene: toNamedScene(scene) })
        return (
          <EntityPreview
            key={id}
            title={episodicProp.name ?? ''}
            uppercaseTitle
            description={episodicProp.description}
            useNotes={propScene.description}
            picture={episodicProp.picture}
            canEdit={canEdit}
            isSceneOmitted={Boolean(scene.omit)}
            addPictureParams={propCameraOf(episodicProp, scene, char)}
            onPressEdit={open}
            onPressTitle={open}
          />
        )
      })}
    </View>
  )
}

const styles = StyleSheet.create({ buttons: { paddingTop: 12, paddingHorizontal: 12 } })
