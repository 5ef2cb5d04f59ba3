import { useTranslation } from 'react-i18next'
import { InventorySectionList, pictureMapOf } from '../../../cards'
import { episodicItemService } from '../../../repositories/inventory'
import { getPicturesForEpItemIds } from '../../../repositories/pictures'
import { useNavigate } from '../../../routes/useNavigate'
import { useReading } from '../../../store/useReading'
import type { LookPageProps } from './LookViewScreen'

/** The costume items of a change. */
export function ChangeItems({ look: change }: LookPageProps) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { answer } = useReading(() => readItems(change.id), [change.id])
  if (!answer) return null

  return (
    <InventorySectionList
      department="CM"
      addButtonText={t('screens.changeLookView.items.add').toUpperCase()}
      onAddButtonPress={() => navigate('ChangeItemForm', { change })}
      addExistingButtonText={t('screens.changeLookView.items.addExisting').toUpperCase()}
      onAddExistingButtonPress={() => navigate('AddItemsToChangeForm', { change })}
      sections={[
        {
          key: 'episodicItems',
          data: [answer.items],
          title: t('screens.changeLookView.items.title'),
          department: 'CM',
          onRowPress: (epItem) => navigate('ChangeItemForm', { change, epItem }),
        },
      ]}
      pictureMap={answer.pictureMap}
      listEmptyText={t('placeholder.changeItems').toUpperCase()}
    />
  )
}

async function readItems(changeId: string) {
  const items = await episodicItemService.getEpisodicItemsByChangeId(changeId)
  const pictures = await getPicturesForEpItemIds(items.map(({ id }) => id))
  return { items, pictureMap: pictureMapOf(pictures, 'episodic_item_id') }
}
