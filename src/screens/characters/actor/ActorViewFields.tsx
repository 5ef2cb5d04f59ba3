import { t } from '../../../text/i18n'
import { FormPreview, ScrollPage } from '../../../kit'
import type { ActorRecord } from '../../../repositories/actors'
import type { ActorFields } from '../../../routes/characters'
import { useNavigate } from '../../../routes/useNavigate'
import { useSelectedDepartments } from '../../../store/accessors'
import { useActorRights } from '../../../store/rights'
import { useActorFields } from './actorFields'

interface ActorTabProps {
  episodicActor: ActorRecord
}

export function ActorViewSizes({ episodicActor }: ActorTabProps) {
  const title = t('screens.actorView.sizes.title')
  return <FieldsPage actor={episodicActor} title={title} fields="sizes" />
}

export function ActorViewInfo({ episodicActor }: ActorTabProps) {
  const title = t('screens.actorView.info.title')
  return <FieldsPage actor={episodicActor} title={title} fields="info" />
}

interface FieldsPageProps {
  actor: ActorRecord
  title: string
  fields: ActorFields
}

function FieldsPage({ actor, title, fields }: FieldsPageProps) {
  const navigate = useNavigate()
  return (
    <ScrollPage contentContainerStyle={{ padding: 15 }}>
      <FormPreview
        entity={actor}
        title={title.toUpperCase()}
        orderedFields={useActorFields(fields, useSelectedDepartments())}
        stringAccessor="editActorForm"
        canEdit={useActorRights()[fields]}
        onPressEdit={() => navigate('EditActorForm', { epActor: actor, fields })}
      />
    </ScrollPage>
  )
}
