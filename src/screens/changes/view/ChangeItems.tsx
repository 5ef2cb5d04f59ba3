import { t } from '../../../text/i18n'
import { InventorySectionList, withPictures } from '../../../cards'
import { episodicItemService } from '../../../repositories/inventory'
import { useNavigate } from '../../../routes/useNavigate'
import { useReading } from '../../../store/useReading'
import type { LookPageProps } from './LookViewScreen'

/** The costume items of a change. */
export function ChangeItems({ look: change }: LookPageProps) {
  const navigate = useNavigate()
  const { answer } = useReading(
    async () => withPictures('CM', await episodicItemService.getEpisodicItemsByChangeId(change.id)),
    [change.id],
  )
  if (!answer) return null

  return (
    <InventorySectionList
      department="CM"
      addButtonText={t('screens.changeLookView.items.add')}
      onAddButtonPress={() => navigate('ChangeItemForm', { change })}
      addExistingButtonText={t('screens.changeLookView.items.addExisting')}
      onAddExistingButtonPress={() => navigate('AddItemsToChangeForm', { change })}
      sections={[
        {
          key: 'episodicItems',
          data: [answer.rows],
          title: t('screens.changeLookView.items.title'),
          department: 'CM',
          onRowPress: (epItem) => navigate('ChangeItemForm', { change, epItem }),
        },
      ]}
      pictureMap={answer.pictureMap}
      listEmptyText={t('placeholder.changeItems')}
    />
  )
}
