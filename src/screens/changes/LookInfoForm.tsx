import { useRoute } from '@react-navigation/native'
import { t } from '../../text/i18n'
import type { LookKind } from '../../cards/looks/lookScreens'
import { OrderedForm } from '../../kit'
import type { MainRoutes } from '../../routes'
import { useUserId } from '../../store/accessors'
import { useCanEdit } from '../../store/rights'
import { useReading } from '../../store/useReading'
import { joined } from '../../text/joined'
import { getChangeNumDisplay } from '../../text/labels'
import { infoOf } from './lookInfo'

export function LookInfoForm({ kind }: { kind: LookKind }) {
  const userId = useUserId()!
  const { look } = useRoute().params as MainRoutes['EditHaChangeForm']
  const record = useReading(() => kind.readForView(look.id), [look.id])
  const { texts, orderedFields, save } = infoOf(kind)
  const { first_name, change_num } = record.answer ?? look
  return (
    <OrderedForm
      title={joined(' - ', first_name, getChangeNumDisplay({ change_num }, 'LOOK'))}
      record={record}
      orderedFields={orderedFields}
      stringAccessor={texts}
      onSave={(changes) => save(userId, { ...changes, id: look.id })}
      failure={t(`${texts}.error`)}
      readOnly={!useCanEdit()[kind.department]}
    />
  )
}
