import { StyleSheet } from 'react-native'
import { ZelHeader, ZelText } from '../../kit'
import type { CameraParams } from '../../kit/routes'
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
      <ZelHeader style={styles.title}>{uppercaseTitle ? title.toUpperCase() : title}</ZelHeader>
      {Boolean(description) && (
        <ZelText numberOfLines={2} style={styles.description}>
          {description}
        </ZelText>
      )}
      {Boolean(useNotes) && <ZelText>{useNotes}</ZelText>}
    </RecordRow>
  )
}

const styles = StyleSheet.create({
  title: { fontSize: 13 },
  description: { color: GRAY_TEXT },
})
