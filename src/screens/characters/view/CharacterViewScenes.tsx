import { StyleSheet, View } from 'react-native'
import { useTranslation } from 'react-i18next'
import { AddRow, CardWithEntityPreviews, Placeholder } from '../../../cards'
import { ExpandableScenePreview } from '../../../cards/scenes/ExpandableScenePreview'
import { commonStyles, LongList } from '../../../kit'
import { getCharacterViewScenesData } from '../../../repositories/scenes'
import { useNavigate } from '../../../routes/useNavigate'
import { useSelectedEpisodic, useSelectedProductionIds, useSortScenes } from '../../../store/accessors'
import { usePermission } from '../../../store/rights'
import { useReading } from '../../../store/useReading'
import type { CharacterPageProps } from './CharacterViewScreen'

/** The scenes of a character, with what is worn and used in each. */
export function CharacterViewScenes({ character }: CharacterPageProps) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { admin_access } = usePermission()
  const episodic = useSelectedEpisodic()
  const productionIds = useSelectedProductionIds()
  const sort = useSortScenes()
  const { latest: scenes } = useReading(
    () => getCharacterViewScenes(character.api_id, productionIds, episodic),
    [character.api_id, productionIds],
  )
  const add = () => navigate('AddScenesToCharacterForm', { epChar: character })
  return (
    <LongList
      data={scenes && sort(scenes)}
      keyExtractor={({ api_id }) => String(api_id)}
      overrideProps={FIRST_CARDS}
      drawDistance={500}
      contentContainerStyle={styles.list}
      ListHeaderComponent={admin_access ? <AddRow buttons={[[t('screens.characterView.scenes.add'), add]]} /> : null}
      ListEmptyComponent={scenes && <Placeholder message={t('placeholder.characterScenes')} />}
      renderItem={({ item: scene }) => {
        const { api_id: sceneId, char_id, char_num, prod_id } = scene
        const { first_name, last_name, is_primary, episodic_character_id } = character
        return (
          <CardWithEntityPreviews
            char={{ api_id: char_id, char_num, first_name, last_name, is_primary, episodic_character_id }}
            scene={scene}
            prodId={prod_id}
            changeScene={scene.changeScene}
            haChangeScene={scene.haChangeScene}
            muChangeScene={scene.muChangeScene}
            propScenes={scene.propScenes}
            displayPropsIndividually
            displayRowButton
            containerStyle={styles.card}
            headerElement={
              <View style={styles.scene}>
                <ExpandableScenePreview scene={scene} onClicked={() => navigate('SceneView', { sceneId })} />
              </View>
            }
          />
        )
      }}
    />
  )
}

async function getCharacterViewScenes(...question: Parameters<typeof getCharacterViewScenesData>) {
  const { scenes, csByScene, haCsByScene, muCsByScene, psByScene } = await getCharacterViewScenesData(...question)
  return scenes.map((scene) => ({
    ...scene,
    changeScene: csByScene[scene.api_id],
    haChangeScene: haCsByScene[scene.api_id],
    muChangeScene: muCsByScene[scene.api_id],
    propScenes: psByScene[scene.api_id],
  }))
}

/** Two fill a phone. */
const FIRST_CARDS = { initialDrawBatchSize: 2 }

const styles = StyleSheet.create({
  list: { padding: 12 },
  card: { ...commonStyles.content, marginBottom: 12 },
  scene: { paddingHorizontal: 12 },
})
