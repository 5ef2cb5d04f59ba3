import { useRef, useState } from 'react'
import { inventoryFormDefaultValues } from '../../../cards/forms'
import { type OptionKey, showZelToast, useForm } from '../../../kit'
import { captureException } from '../../../platform/reporting/errorReporting'
import { useReading } from '../../../store/useReading'
import { joinTexts, withAdded } from '../../../text/noteTexts'

/** `setIds` are the sets on which a set piece stands, `usedBy` the characters who use a prop in a scene. */
const emptyValues = { ...inventoryFormDefaultValues, setIds: [] as OptionKey[], usedBy: [] as OptionKey[] }

export type ThingValues = Partial<Record<keyof typeof emptyValues, unknown>>

// eslint-disable-next-line @typescript-eslint/no-explicit-any
type StoredThing = { id: string; api_id: number | null; [column: string]: any }

export interface ThingInput {
  /** None of a new thing. The user can choose a stored one in its place. */
  thingId?: string
  defaultValues?: ThingValues
  read: (id: string) => Promise<object | null>
  /** What the form adds by itself to the thing that was chosen. `begun` is what it held for a new one. */
  add?: (thing: StoredThing, begun: typeof emptyValues) => ThingValues
  /** Told when that can't be read. */
  failure: string
}

/** The form of a thing, and which thing it is filled with. */
export function useThing({ thingId, defaultValues, read, add, failure }: ThingInput) {
  const { answer, hasFailed } = useReading(async () => (thingId ? read(thingId) : null), [thingId])
  const form = useForm({
    defaultValues: { ...emptyValues, ...defaultValues },
    record: thingId ? { answer, hasFailed } : 'new',
    fieldOf: { set_id: 'setIds' },
  })
  const begun = useRef(emptyValues)
  const formerId = form.getFormer()?.id as string | undefined
  const [isWaiting, setIsWaiting] = useState(false)
  /** The last choice counts, whichever is read first. */
  const wanted = useRef<OptionKey>(null)

  function waitFor(key: OptionKey) {
    wanted.current = key
    setIsWaiting(key !== null)
  }

  async function choose(key: OptionKey) {
    if (key === formerId) return waitFor(null)
    waitFor(key)
    const thing = await read(key as string).catch(captureException)
    if (wanted.current !== key) return
    waitFor(null)
    if (thing) fill(thing as StoredThing)
    else {
      // The form stays as it was.
      form.setValue('existingId', form.getFormer()?.id ?? null)
      showZelToast(failure)
    }
  }

  function fill(thing: StoredThing) {
    if (!formerId) begun.current = form.getValues()
    refill(thing)
    // Not part of what is stored: it counts as changed.
    for (const [name, value] of Object.entries(add?.(thing, begun.current) ?? {})) {
      form.setValue(name as 'existingId', value)
    }
  }

  /** Typed notes tell how something is used here, whichever it is: they stay, below those that the thing has here. */
  function refill(thing?: StoredThing) {
    const typed = withAdded(form.getValues().useNotes, '', form.getFormer()?.useNotes ?? '')
    form.reset(thing && { ...thing, existingId: thing.id })
    form.setValue('useNotes', joinTexts(thing?.useNotes ?? '', typed))
  }

  function startNew() {
    form.clearErrors('existingId')
    if (thingId || !(isWaiting || formerId)) return
    waitFor(null)
    refill()
  }

  return { form, id: thingId ?? formerId, isWaiting, choose, startNew }
}
