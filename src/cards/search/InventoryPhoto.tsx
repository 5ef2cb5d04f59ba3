import { StyleSheet, View } from 'react-native'
import { useTranslation } from 'react-i18next'
import { DEPARTMENTS_BY_ID } from '../../entities/departments/departmentList'
import { AddButton } from '../../kit'
import { useNavigate } from '../../routes/useNavigate'
import { joined } from '../../text/joined'
import type { PictureMap } from '../inventory/pictureMap'
import { Picture } from '../pictures'
import type { FoundRecord } from './displays'
import { getInventoryTable } from './TagSearchResult'

/** The photo of a thing, or else what takes one. */
export function InventoryPhoto({ item, pictureMap }: { item: FoundRecord; pictureMap: PictureMap }) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const id = String(item.id)
  const picture = pictureMap[id]
  const department = DEPARTMENTS_BY_ID.get(Number(item.department))?.abbrev
  if (picture) return <Picture picture={picture} imageSize={400} style={styles.photo} />

  function takePhoto() {
    const tag = { type: getInventoryTable(department), id, title: joined('', item.name) }
    navigate('CameraStack', { screen: 'Camera', params: { tags: [tag], department } })
  }

  return (
    <AddButton
      title={t('actions.addPhoto')}
      department={department}
      unauthorizedView={<View style={styles.photo} />}
      onPress={takePhoto}
      style={styles.photo}
    />
  )
}

const styles = StyleSheet.create({ photo: { width: 75, height: 75 } })
