import { type ReactNode, useEffect } from 'react'
import type { TextInput } from 'react-native'
import { useController } from 'react-hook-form'
import { useFormContext } from './FormProvider'
import { checksOf, useRules, type Rules } from './rules'
import type { FormControl, Values } from './useForm'

export interface BoundField {
  value: Values[string]
  onChange: (value: unknown) => void
  /** For a text input: the form can then move the keyboard there. */
  ref: (input: TextInput | null) => void
  /** What the user reads below the field. */
  error?: string
  /** Moves the keyboard to the next field. It closes when that takes none. */
  setFocus: () => void
}

interface ControllerProps<Name extends string> {
  control: FormControl<Name>
  name: NoInfer<Name>
  rules?: Rules
  errorName?: string
  render: (field: BoundField) => ReactNode
}

/** Binds a field to its form. */
export function MLWController<Name extends string>(props: ControllerProps<Name>) {
  const { control, name, render } = props
  const form = useFormContext()
  const [rules] = useRules(props.rules, props.errorName)
  const checks = whenChanged()
  const { field, fieldState } = useController({ control, name, rules: { validate: checks } })
  const { addField, removeField, setChecks } = form

  useEffect(() => setChecks(name, checks))
  useEffect(() => {
    addField(name)
    return () => removeField(name)
  }, [name, addField, removeField])

  /** What a stored record holds may break a rule: it blocks nothing until it is edited, and its length not even then. */
  function whenChanged() {
    const counts = (rule: string, value: unknown) =>
      rule === 'maxLength' ? form.isLonger(name, value) : form.isChanged(name, value)
    const checks = Object.entries(checksOf(rules)).map(
      ([rule, check]) => [rule, (value: unknown) => !counts(rule, value) || check(value)] as const,
    )
    return Object.fromEntries(checks)
  }

  function setFocus() {
    const fields = form.getFieldArray()
    const next = fields[fields.indexOf(name) + 1]
    if (next) form.setFocus(next)
  }

  return render({
    value: field.value,
    onChange: field.onChange,
    ref: field.ref,
    error: fieldState.error?.message,
    setFocus,
  })
}
