import { useRoute } from '@react-navigation/native'
import { useTranslation } from 'react-i18next'
import { OrderedForm } from '../../../kit'
import { getEpisodicActor, updateEpisodicActor } from '../../../repositories/actors'
import type { MainRoutes } from '../../../routes'
import { useUserId } from '../../../store/accessors'
import { useReading } from '../../../store/useReading'
import { getFullName } from '../../../text/people'
import { useActorFields } from './actorFields'

export function EditActorForm() {
  const { t } = useTranslation()
  const { episodicActorId, fields } = useRoute().params as MainRoutes['EditActorForm']
  const userId = useUserId()!
  const actor = useReading(() => getEpisodicActor(episodicActorId), [episodicActorId])
  return (
    <OrderedForm
      title={getFullName(actor.latest)}
      record={actor}
      orderedFields={useActorFields(fields)}
      stringAccessor="editActorForm"
      onSave={(changes) => updateEpisodicActor(userId, { ...changes, api_id: episodicActorId })}
      failure={t('screens.actorView.error.updateActor')}
    />
  )
}
