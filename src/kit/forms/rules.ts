import { useTranslation } from 'react-i18next'
import i18n from '../../text/i18n'

/** What a form asks of a field. */
export interface Rules {
  required?: true | WithMessage<true>
  maxLength?: number | WithMessage<number>
  pattern?: WithMessage<RegExp>
  /** True, or what the user reads. */
  validate?: (value: unknown) => true | string
}

interface WithMessage<Value> {
  value: Value
  message: string
}

interface RulesWithMessages extends Rules {
  required?: WithMessage<true>
  maxLength?: WithMessage<number>
}

/** The rules with the messages that the user reads, and how long the text may be. `errorName` names the field in them. */
export function useRules(rules: Rules = {}, errorName?: string): [RulesWithMessages, maxLength?: number] {
  useTranslation()
  return withMessages(rules, errorName)
}

export function withMessages(rules: Rules, errorName?: string): [RulesWithMessages, maxLength?: number] {
  const name = { errorName: errorName ?? i18n.t('errors.defaultErrorName') }
  const made: RulesWithMessages = { pattern: rules.pattern, validate: rules.validate }
  const { required, maxLength } = rules
  if (required) made.required = required === true ? { value: true, message: i18n.t('errors.required', name) } : required
  if (typeof maxLength === 'number') {
    made.maxLength = { value: maxLength, message: i18n.t('errors.maxLength', { ...name, maxLength }) }
  } else if (maxLength) {
    made.maxLength = maxLength
  }
  return [made, made.maxLength?.value]
}

export type Check = (value: unknown) => true | string

/** What is saved of a typed text, and so what is checked. */
export const trimmed = (value: unknown) => (typeof value === 'string' ? value.trim() : value)

/** One after the other, by the name that the error bears. */
export function checksOf({ required, maxLength, pattern, validate }: RulesWithMessages): Record<string, Check> {
  const text = (value: unknown) => (typeof value === 'string' ? value.trim() : '')
  return {
    ...(required && { required: (value) => !isMissing(value) || required.message }),
    ...(maxLength && { maxLength: (value) => text(value).length <= maxLength.value || maxLength.message }),
    ...(pattern && { pattern: (value) => !text(value) || pattern.value.test(text(value)) || pattern.message }),
    ...(validate && { validate: (value) => validate(trimmed(value)) }),
  }
}

/** Blanks alone are no answer. */
function isMissing(value: unknown): boolean {
  return value == null || value === false || trimmed(value) === '' || (Array.isArray(value) && value.length === 0)
}

/** For number fields. `maxLength` counts the digits, with decimals also the point, its two digits and the sign. */
export function numberCheck(maxLength: number | undefined, decimal: boolean): Check {
  const digits = decimal ? (maxLength ?? 9) - 4 : (maxLength ?? '')
  const number = new RegExp(decimal ? `^-?\\d{0,${digits}}(\\.\\d{0,2})?$` : `^-?\\d{0,${digits}}$`)
  const message = decimal
    ? i18n.t('validation.decimal', { dollarLength: digits })
    : i18n.t('validation.integer', { maxLength })
  return (value) => value == null || number.test(String(value)) || message
}
