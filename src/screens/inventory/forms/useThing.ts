import { useEffect, useEffectEvent, useState } from 'react'
import { inventoryFormDefaultValues } from '../../../cards/forms'
import { type OptionKey, showZelToast, useForm } from '../../../kit'
import { useReading } from '../../../store/useReading'

/** `setIds` are the sets on which a set piece stands, `usedBy` the characters who use a prop in a scene. */
const emptyValues = { ...inventoryFormDefaultValues, setIds: [] as OptionKey[], usedBy: [] as OptionKey[] }

export type ThingValues = Partial<Record<keyof typeof emptyValues, unknown>>

// eslint-disable-next-line @typescript-eslint/no-explicit-any
export type StoredThing = { id: string; api_id: number | null; [column: string]: any }

interface ThingInput {
  /** None of a new thing. The user can choose a stored one in its place. */
  thingId?: string
  defaultValues?: ThingValues
  read: (id: string) => Promise<object | null>
  /** What the form adds by itself to the thing that was chosen. */
  add?: (thing: StoredThing) => ThingValues
  /** Told when that can't be read. */
  failure: string
}

/** The form of a thing, and the thing. */
export function useThing({ thingId, defaultValues, read, add, failure }: ThingInput) {
  const [chosenId, setChosenId] = useState<string>()
  const id = thingId ?? chosenId
  const { answer, hasFailed } = useReading(async () => (id ? ((await read(id)) as StoredThing | null) : null), [id])
  const form = useForm({
    defaultValues: { ...emptyValues, ...defaultValues },
    record: thingId ? { answer, hasFailed } : 'new',
  })
  const isWaiting = Boolean(chosenId) && form.getFormer()?.id !== chosenId
  const isAnswered = answer !== undefined || hasFailed

  const goOn = useEffectEvent(() => {
    if (!answer) {
      startNew()
      return showZelToast(failure)
    }
    form.reset({ ...answer, existingId: chosenId })
    // Not part of what is stored: it counts as changed.
    for (const [name, value] of Object.entries(add?.(answer) ?? {})) form.setValue(name as 'existingId', value)
  })
  useEffect(() => {
    if (isWaiting && isAnswered) goOn()
  }, [isWaiting, isAnswered])

  function startNew() {
    form.clearErrors('existingId')
    if (!chosenId) return
    setChosenId(undefined)
    form.reset()
  }

  return {
    form,
    id,
    apiId: answer?.api_id,
    /** The chosen thing is being read. */
    isWaiting,
    choose: (key: OptionKey) => setChosenId(key as string),
    startNew,
  }
}
