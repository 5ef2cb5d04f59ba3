import { StyleSheet, View } from 'react-native'
import { DEPARTMENTS_BY_ABBREV } from '../../entities/departments/departmentList'
import { commonStyles, Icon, ZelHeader, ZelText } from '../../kit'
import type { CameraParams } from '../../routes/pictures'
import { clipboard } from '../../platform/device/clipboard'
import { captureException } from '../../platform/reporting/errorReporting'
import { GRAY_TEXT } from '../../text/colours'
import { RecordRow, type Thumbnail } from '../RecordRow'

interface EntityPreviewProps {
  title: string
  uppercaseTitle?: boolean
  picture?: Thumbnail
  canEdit: boolean
  isSceneOmitted?: boolean
  addPictureParams: CameraParams
  description?: string | null
  useNotes?: string | null
  onPressEdit?: () => void
  onPressTitle?: () => void
}

/** A change, a look or a prop with its photo and the notes on its use. A long press copies these. */
export function EntityPreview(props: EntityPreviewProps) {
  const { title, uppercaseTitle, picture, canEdit, isSceneOmitted, addPictureParams } = props
  const { description, useNotes, onPressEdit, onPressTitle } = props
  return (
    <View style={commonStyles.cardBottomBorder}>
      <RecordRow
        name={title}
        picture={picture}
        canEdit={canEdit && !isSceneOmitted}
        isSceneOmitted={isSceneOmitted}
        camera={{ onlyOne: false, ...addPictureParams }}
        onEdit={onPressEdit}
        onPress={onPressTitle}
        onLongPress={useNotes ? () => void clipboard.write(useNotes).catch(captureException) : undefined}
      >
        <View style={commonStyles.horizontalView}>
          <LookMark department={addPictureParams.department} />
          <ZelHeader style={styles.title}>{uppercaseTitle ? title.toUpperCase() : title}</ZelHeader>
        </View>
        {Boolean(description) && (
          <ZelText numberOfLines={2} style={styles.description}>
            {description}
          </ZelText>
        )}
        {Boolean(useNotes) && <ZelText>{useNotes}</ZelText>}
      </RecordRow>
    </View>
  )
}

/** The looks of hair and makeup often have the same name. */
function LookMark({ department }: Pick<CameraParams, 'department'>) {
  const icon = department === 'HA' ? 'hair' : department === 'MU' ? 'makeup' : null
  return (
    icon && (
      <View role="img" aria-label={DEPARTMENTS_BY_ABBREV.get(department!)!.name} style={styles.mark}>
        <Icon name={icon} size={18} />
      </View>
    )
  )
}

const styles = StyleSheet.create({
  title: { flexShrink: 1, minWidth: 0, fontSize: 13 },
  mark: { marginRight: 6 },
  description: { color: GRAY_TEXT },
})
