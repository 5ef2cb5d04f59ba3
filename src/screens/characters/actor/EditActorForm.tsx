import { useRoute } from '@react-navigation/native'
import { useState } from 'react'
import { t } from '../../../text/i18n'
import { OrderedForm } from '../../../kit'
import { getEpisodicActor, updateEpisodicActor } from '../../../repositories/actors'
import type { MainRoutes } from '../../../routes'
import { useSelectedDepartments, useUserId } from '../../../store/accessors'
import { useActorRights } from '../../../store/rights'
import { useReading } from '../../../store/useReading'
import { getFullName } from '../../../text/people'
import { useActorFields } from './actorFields'

export function EditActorForm() {
  const { epActor, fields } = useRoute().params as MainRoutes['EditActorForm']
  const userId = useUserId()!
  const actorId = epActor.api_id!
  // The departments that were selected when the form opened. If the user loses the right to one of them meanwhile, the
  // form keeps the fields of that department. Otherwise text that was typed there would vanish.
  const [departments] = useState(useSelectedDepartments())
  const actor = useReading(() => getEpisodicActor(actorId), [actorId])
  return (
    <OrderedForm
      title={getFullName(actor.answer ?? epActor)}
      record={actor}
      orderedFields={useActorFields(fields, departments)}
      stringAccessor="editActorForm"
      onSave={(changes) => updateEpisodicActor(userId, { ...changes, api_id: actorId })}
      failure={t('screens.actorView.error.updateActor')}
      readOnly={!useActorRights()[fields]}
    />
  )
}
