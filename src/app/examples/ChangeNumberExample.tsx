import { useRoute } from '@react-navigation/native'
import { FormScreen, useForm, ZelInput } from '../../kit'
import { changeService } from '../../repositories/looks'
import { useUserId } from '../../store/accessors'
import { useReading } from '../../store/useReading'

/** A form with a rule that only the service can check: no other change of the character may have the number. */
export function ChangeNumberExample() {
  const userId = useUserId()!
  const { changeId } = useRoute().params as { changeId: string }
  const { answer: change, hasFailed } = useReading(() => changeService.getChangeForViewScreen(changeId), [changeId])
  const form = useForm({
    defaultValues: { changeNum: '' },
    record: { answer: change && { changeNum: change.change_num }, hasFailed },
    fieldOf: { change_num: 'changeNum' },
  })

  async function save() {
    await changeService.updateChangeNum({ ...change!, change_num: form.getValues().changeNum }, userId)
  }

  return (
    <FormScreen form={form} title="Number of a change" onSave={save}>
      <ZelInput
        {...form.field('changeNum')}
        label="Number"
        errorName="Number"
        rules={{ required: true, maxLength: 50 }}
      />
    </FormScreen>
  )
}
