import { StyleSheet, View } from 'react-native'
import { useTranslation } from 'react-i18next'
import { CharacterNumber } from '../../cards'
import { ZelHeader } from '../../kit'
import type { LookDepartment } from '../../repositories/sql/lookTables'

interface ChangeSceneFormHeaderProps {
  character: { char_num?: string | null; first_name: string | null; is_primary?: number | null }
  scene?: { scene_number: string | null }
  department: LookDepartment
  header: 'add' | 'edit'
}

/** Above each form of a change or look: whose it is, and in which scene. */
export function ChangeSceneFormHeader({ character, scene, department, header }: ChangeSceneFormHeaderProps) {
  const { t } = useTranslation()
  const { char_num, first_name, is_primary } = character
  const title = {
    Edit: t(header === 'add' ? 'common.add' : 'common.edit'),
    change: t(department === 'CM' ? 'common.change' : 'common.look'),
  }
  return (
    <View role="heading" aria-level={1} style={styles.row}>
      <ZelHeader>{t('changeSceneForm.title', title)}</ZelHeader>
      {Boolean(is_primary) && <CharacterNumber charNum={char_num} containerStyle={styles.number} />}
      <ZelHeader>{scene ? `${first_name} ${t('prepositions.in')} ${scene.scene_number}` : first_name}</ZelHeader>
    </View>
  )
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'center', gap: 6 },
  number: { marginRight: 0 },
})
