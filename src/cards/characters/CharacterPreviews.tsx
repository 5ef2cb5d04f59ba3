import { StyleSheet, View } from 'react-native'
import { useTranslation } from 'react-i18next'
import { AddButton, ZelHeader } from '../../kit'
import { isNotValidApiId } from '../../kit/displayHelpers'
import type { SceneCharacter } from '../../routes/scenes'
import { useNavigate } from '../../routes/useNavigate'
import { isOnlyOneDepartmentSelected } from '../../entities/departments/departmentList'
import type { SceneLinks, SceneRecord } from '../../repositories/scenes'
import { useSelectedDepartments } from '../../store/accessors'
import { useSceneRights } from '../../store/rights'
import { DARK_ORANGE } from '../../text/colours'
import i18n from '../../text/i18n'
import { joined } from '../../text/joined'
import { characterTagOf, lookTagOf, sceneTagOf } from '../pictureTags'
import { EntityPreview } from './EntityPreview'
import { PropScenePreview } from './PropScenePreview'
import { PropScenePreviewList } from './PropScenePreviewList'

export interface CharacterPreviewsProps extends SceneLinks {
  char: SceneCharacter
  scene: SceneRecord
  prodId: number | null
  /** With props as the only selected department they are a list, not a strip. */
  displayPropsIndividually?: boolean
  /** Above that list are the buttons that add props. */
  displayRowButton?: boolean
}

/** What a character wears and uses in a scene, for each of the selected departments. */
export function CharacterPreviews(props: CharacterPreviewsProps) {
  const { char, scene, propScenes, displayPropsIndividually, displayRowButton } = props
  const { t } = useTranslation()
  const departments = useSelectedDepartments()
  if (isNotValidApiId(char.api_id)) {
    return <ZelHeader style={styles.unsynced}>{t('CharSceneForm.showSyncMessage').toUpperCase()}</ZelHeader>
  }

  const hasPropList = displayPropsIndividually && isOnlyOneDepartmentSelected(departments, 'PR')
  return (
    <View>
      {WORN.filter(({ department }) => departments.includes(department)).map((worn) => (
        <WornPreview key={worn.department} worn={worn} {...props} />
      ))}
      {hasPropList ? (
        <PropScenePreviewList char={char} scene={scene} propScenes={propScenes} displayRowButton={displayRowButton} />
      ) : (
        departments.includes('PR') && <PropScenePreview char={char} scene={scene} propScenes={propScenes} />
      )}
    </View>
  )
}

const titleOfLook = (number: string | null) => joined(' ', number, i18n.t('titles.look'))

/** What the department of costumes and those of hair and makeup have to show. */
const WORN = [
  {
    department: 'CM',
    add: 'actions.addChange',
    read: ({ changeScene }: SceneLinks) =>
      changeScene && { change: changeScene.change, notes: changeScene.description, link: { changeScene } },
    titleOf: (number: string | null) => joined(' ', i18n.t('titles.change'), number),
    form: 'ChangeSceneForm',
    view: (changeId: string) => ['ChangeView', { changeId }],
  },
  {
    department: 'HA',
    add: 'actions.addHairLook',
    read: ({ haChangeScene }: SceneLinks) =>
      haChangeScene && { change: haChangeScene.haChange, notes: haChangeScene.h_description, link: { haChangeScene } },
    titleOf: titleOfLook,
    form: 'HaChangeSceneForm',
    view: (haChangeId: string) => ['HaChangeView', { haChangeId }],
  },
  {
    department: 'MU',
    add: 'actions.addMakeupLook',
    read: ({ muChangeScene }: SceneLinks) =>
      muChangeScene && { change: muChangeScene.muChange, notes: muChangeScene.m_description, link: { muChangeScene } },
    titleOf: titleOfLook,
    form: 'MuChangeSceneForm',
    view: (muChangeId: string) => ['MuChangeView', { muChangeId }],
  },
] as const

function WornPreview({ worn, ...props }: CharacterPreviewsProps & { worn: (typeof WORN)[number] }) {
  const { char, scene, prodId } = props
  const { department, add, read, titleOf, form, view } = worn
  const { t } = useTranslation()
  const navigate = useNavigate()
  const canEdit = useSceneRights(scene)[department]
  const shown = read(props)
  const openForm = () =>
    navigate(form, { character: char, prodId, scene, header: shown ? 'edit' : 'add', ...shown?.link })

  if (!shown) {
    return canEdit && <AddButton title={t(add)} onPress={openForm} style={styles.add} />
  }
  const { id, change_num, picture } = shown.change
  const tags = [lookTagOf(department, shown.change), sceneTagOf(scene), characterTagOf(char)]
  return (
    <EntityPreview
      title={titleOf(change_num)}
      uppercaseTitle
      picture={picture}
      canEdit={canEdit}
      isSceneOmitted={Boolean(scene.omit)}
      addPictureParams={{ department, tags }}
      useNotes={shown.notes}
      onPressEdit={openForm}
      onPressTitle={() => navigate(...(view(id) as ['ChangeView', { changeId: string }]))}
    />
  )
}

const styles = StyleSheet.create({
  unsynced: { padding: 16, fontSize: 12, lineHeight: 18, textAlign: 'center', color: DARK_ORANGE },
  add: { flexDirection: 'row', gap: 8, minHeight: 50, marginVertical: 6, marginHorizontal: 12 },
})
