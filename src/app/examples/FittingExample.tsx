import { useRoute } from '@react-navigation/native'
import { type Changes, FormScreen, useForm, ZelDatePicker, ZelTimePicker } from '../../kit'
import { getEpisodicActorById, updateEpisodicActor } from '../../repositories/actors'
import { useUserId } from '../../store/accessors'
import { useReading } from '../../store/useReading'

export function FittingExample() {
  const userId = useUserId()!
  const { actorId } = useRoute().params as { actorId: number }
  const actor = useReading(() => getEpisodicActorById(actorId), [actorId])
  const form = useForm({ defaultValues: { fitting_date: null, fitting_time: null }, record: actor })

  async function save(changes: Changes<typeof form>) {
    await updateEpisodicActor(userId, { ...changes, api_id: actorId })
  }

  return (
    <FormScreen form={form} title="Fitting" onSave={save}>
      <ZelDatePicker {...form.field('fitting_date')} label="Fitting date" />
      <ZelTimePicker {...form.field('fitting_time')} label="Fitting time" />
    </FormScreen>
  )
}
