import { useTranslation } from 'react-i18next'
import { FormPreview, type OrderedField, ScrollPage } from '../../../kit'
import type { ActorRecord } from '../../../repositories/actors'
import { useNavigate } from '../../../routes/useNavigate'
import { useSelectedDepartments } from '../../../store/accessors'
import { useCanEdit, useCanEditActorInfo } from '../../../store/rights'
import { getInfoFields, sizeFields } from './actorFields'

interface ActorTabProps {
  episodicActor: ActorRecord
}

export function ActorViewSizes({ episodicActor }: ActorTabProps) {
  const { t } = useTranslation()
  return (
    <FieldsPage
      actor={episodicActor}
      title={t('screens.actorView.sizes.title')}
      orderedFields={sizeFields}
      canEdit={useCanEdit().CM}
    />
  )
}

export function ActorViewInfo({ episodicActor }: ActorTabProps) {
  const { t } = useTranslation()
  const departments = useSelectedDepartments()
  const isSelected = { HA: departments.includes('HA'), MU: departments.includes('MU') }
  return (
    <FieldsPage
      actor={episodicActor}
      title={t('screens.actorView.info.title')}
      orderedFields={getInfoFields(isSelected, useCanEdit())}
      canEdit={useCanEditActorInfo()}
    />
  )
}

interface FieldsPageProps {
  actor: ActorRecord
  title: string
  orderedFields: OrderedField[]
  canEdit: boolean
}

function FieldsPage({ actor, title, orderedFields, canEdit }: FieldsPageProps) {
  const navigate = useNavigate()
  return (
    <ScrollPage contentContainerStyle={{ padding: 15 }}>
      <FormPreview
        entity={actor}
        title={title.toUpperCase()}
        orderedFields={orderedFields}
        stringAccessor="editActorForm"
        canEdit={canEdit}
        onPressEdit={() => navigate('EditActorForm', { epActor: actor, orderedFields })}
      />
    </ScrollPage>
  )
}
