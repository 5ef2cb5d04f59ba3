import { useNavigation, useRoute } from '@react-navigation/native'
import { useTranslation } from 'react-i18next'
import { inventoryFormDefaultValues } from '../../cards/forms'
import { type Changes, FormScreen, useForm, ZelCheckbox, ZelInput, ZelNumber, ZelSelect, ZelTextArea } from '../../kit'
import { episodicPropService } from '../../repositories/inventory'
import { useCanEdit, useSelectedEpisodicId, useUserId } from '../../store/accessors'
import { dispositionOptions, purchaseTypeOptions } from '../../store/lists/inventoryOptions'
import { useReading } from '../../store/useReading'

/** A prop with every kind of field. The real forms are written like this one. */
export function PropExample() {
  const { t } = useTranslation()
  const { goBack } = useNavigation()
  const userId = useUserId()!
  const episodicId = useSelectedEpisodicId()!
  const { propId } = (useRoute().params ?? {}) as { propId?: string }
  const { answer: prop } = useReading(() => episodicPropService.getEpisodicPropById(propId ?? ''), [propId])
  const form = useForm({ defaultValues: inventoryFormDefaultValues, record: propId ? prop : 'new' })
  const { control } = form

  async function save(changes: Changes<typeof form>) {
    if (propId) await episodicPropService.updateProp(userId, { ...changes, id: propId })
    else await episodicPropService.createProp(userId, changes, episodicId)
    goBack()
  }

  return (
    <FormScreen form={form} title={t('charPropForm.editTitle')} onSave={save} readOnly={!useCanEdit().PR}>
      <ZelInput
        control={control}
        name="name"
        label={t('propForm.propName')}
        rules={{ required: true, maxLength: 100 }}
      />
      <ZelTextArea control={control} name="description" label={t('propForm.description')} rules={{ maxLength: 1000 }} />
      <ZelNumber control={control} name="quantity" label={t('inventoryForm.quantity')} rules={{ maxLength: 11 }} />
      <ZelNumber
        control={control}
        name="unit_price"
        label={t('inventoryForm.unitPrice')}
        rules={{ maxLength: 12 }}
        decimal
      />
      <ZelSelect
        control={control}
        name="disposition"
        label={t('inventoryForm.disposition')}
        options={dispositionOptions}
      />
      <ZelSelect
        control={control}
        name="purchase_type"
        label={t('inventoryForm.purchaseType')}
        options={purchaseTypeOptions}
      />
      <ZelCheckbox control={control} name="is_personal" label={t('inventoryForm.personal')} />
    </FormScreen>
  )
}
