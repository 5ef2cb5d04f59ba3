import { useTranslation } from 'react-i18next'
import { inventoryFormDefaultValues, ZelInventorySelect } from '../../cards/forms'
import { type Changes, FormScreen, type OptionKey, useForm, ZelInput } from '../../kit'
import { episodicPropService } from '../../repositories/inventory'
import { useSelectedEpisodicId, useUserId } from '../../store/accessors'
import { useReading } from '../../store/useReading'

/** The user chooses a stored prop, whose fields then show, or names a new one. */
export function AddPropExample() {
  const { t } = useTranslation()
  const userId = useUserId()!
  const episodicId = useSelectedEpisodicId()!
  const { answer: props } = useReading(() => episodicPropService.getEpisodicPropsByEpisodicId(episodicId))
  const form = useForm({ defaultValues: inventoryFormDefaultValues })
  const { field } = form
  const id = form.watch('existingId')

  function choose(existingId: OptionKey) {
    form.reset(existingId ? { ...props?.find((prop) => prop.id === existingId), existingId } : undefined)
  }

  async function save({ newName, ...changes }: Changes<typeof form>) {
    if (!id && !newName) {
      const error = { type: 'oneRequired', message: t('episodicItemForm.oneRequired') }
      form.setError('newName', error)
      return form.setError('existingId', error)
    }
    if (id) await episodicPropService.updateProp(userId, { ...changes, id })
    else await episodicPropService.createProp(userId, { ...changes, name: newName }, episodicId)
  }

  return (
    <FormScreen form={form} title="Add a prop" onSave={save}>
      <ZelInventorySelect
        {...field('existingId')}
        label={t('propForm.selectExisting')}
        options={props ?? []}
        onChange={choose}
      />
      <ZelInput {...field('newName')} label={t('propForm.createNew')} onChange={() => id && form.reset()} />
      <ZelInput {...field('color')} label={t('inventoryForm.color')} />
      <ZelInput {...field('size')} label={t('inventoryForm.size')} />
    </FormScreen>
  )
}
