import { StyleSheet } from 'react-native'
import { t } from '../../../text/i18n'
import { AddRow, CharacterNumber } from '../../../cards'
import { ZelHeader } from '../../../kit'
import { toNamedScene } from '../../../routes/scenes'
import { useNavigate } from '../../../routes/useNavigate'
import { getSceneViewCharactersTabData, type SceneRecord } from '../../../repositories/scenes'
import { isSingleTraditionalEpisodic } from '../../../repositories/sql/characterNumbers'
import { useSelectedEpisodic, useSelectedProductionIds } from '../../../store/accessors'
import { useSceneRights } from '../../../store/rights'
import { useReading } from '../../../store/useReading'
import { CharacterCards } from './CharacterCards'

/** The principal characters of a scene, with what they wear and use there. */
export function SceneViewPrincipals({ scene }: { scene: SceneRecord }) {
  const navigate = useNavigate()
  const canAdd = useSceneRights(scene).admin
  const perProduction = isSingleTraditionalEpisodic(useSelectedEpisodic(), useSelectedProductionIds())
  const { answer: characters } = useReading(
    () => getSceneViewCharactersTabData(scene.api_id, perProduction),
    [scene.api_id, perProduction],
  )
  const addText = t('sceneViewScreen.addPrincipalCharacterSceneForm.addExistingButtonText')
  return (
    <CharacterCards
      scene={scene}
      characters={characters?.filter(({ is_primary }) => is_primary)}
      displayRowButton
      addRow={
        canAdd && (
          <AddRow buttons={[[addText, () => navigate('AddCharacterToSceneForm', { scene: toNamedScene(scene) })]]} />
        )
      }
      emptyText={t('placeholder.principals')}
      renderName={({ episodic_char_num, first_name }) => (
        <>
          <CharacterNumber charNum={episodic_char_num} />
          <ZelHeader style={styles.name}>{first_name}</ZelHeader>
        </>
      )}
    />
  )
}

const styles = StyleSheet.create({ name: { flexShrink: 1, minWidth: 0 } })
