import { type RouteProp, useNavigation, useRoute } from '@react-navigation/native'
import { type ComponentProps, useState } from 'react'
import { StyleSheet } from 'react-native'
import { t } from '../../../text/i18n'
import { NO_DEPARTMENT_ABBREV } from '../../../entities/departments/departmentList'
import { TextButton } from '../../../kit'
import type { CameraRoutes } from '../../../routes/pictures'
import { WHITE } from '../../../text/colours'
import { PictureViewer } from '../carousel'
import { StayHere } from './StayHere'
import { useMarks } from './useMarks'
import { useNewPictures } from './useNewPictures'
import { useSavePictures } from './useSavePictures'

/** Shows a new photo on the whole screen before it is saved. */
export function AddPictureScreen() {
  const { goBack } = useNavigation()
  const { params } = useRoute<RouteProp<CameraRoutes, 'AddPicture'>>()
  const { department, onCreate } = params
  const { pictures = [], isDrawing, draw, keepDuring } = useNewPictures(params)
  const { marks, change, ...shownMarks } = useMarks(params)
  const [description, setDescription] = useState('')
  const [save, isSaving] = useSavePictures({
    ...marks,
    department,
    description,
    pictures,
    onCreate,
    skipAddingPictures: true,
  })
  const picture = pictures[0]
  if (params.pictures.length === 0) return null

  const details = {
    picture: NEW_PICTURE,
    department: department === NO_DEPARTMENT_ABBREV ? undefined : department,
    description,
    tags: marks.tags,
    // While the photo is being saved, the tags can't be edited.
    isRead: !isSaving,
    ...shownMarks,
    describe: setDescription,
    saveTags: async (chosen: Partial<typeof marks>) => change(chosen),
    makeMainPhoto: (tag: (typeof marks.tags)[number]) =>
      change({ tags: marks.tags.map((other) => (other === tag ? { ...tag, main_photo: 1 } : other)) }),
    removeResearch: () => void change({ fitting_research: 0 }),
    removeEstablishing: () => void change({ establishing: 0 }),
  }
  return (
    <>
      {isSaving && <StayHere />}
      <PictureViewer
        uri={picture?.address ?? params.pictures[0]!.uri}
        details={details}
        label={t('labels.photo')}
        navigateBack={() => isSaving || goBack()}
        headerRight={
          <>
            <Tool isLoading={isDrawing} disabled={!picture || isSaving} onPress={() => draw(picture!)}>
              {t('actions.edit').toUpperCase()}
            </Tool>
            <Tool isLoading={isSaving} disabled={!picture || isDrawing} onPress={() => keepDuring(save())}>
              {t('actions.save').toUpperCase()}
            </Tool>
          </>
        }
      />
    </>
  )
}

const NEW_PICTURE = { needs_upload: 0, downloaded: 1, upload: 1, uploaded_not_downloaded: 0 }

function Tool(props: ComponentProps<typeof TextButton>) {
  return <TextButton {...props} style={styles.tool} textStyle={styles.toolText} />
}

const styles = StyleSheet.create({
  tool: { minWidth: 72, borderWidth: 0, backgroundColor: 'transparent' },
  toolText: { color: WHITE },
})
