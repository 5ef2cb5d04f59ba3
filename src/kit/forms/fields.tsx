import { type ReactNode, useEffect, useRef, useState } from 'react'
import { type KeyboardTypeOptions, type StyleProp, type TextStyle, View, type ViewStyle } from 'react-native'
import { BLUE, GRAY_INPUT_BORDER, GRAY_PAST, RED } from '../../text/colours'
import { toPlainNumber } from '../../text/plainText'
import { useTranslation } from 'react-i18next'
import { Checkbox } from '../controls/buttons'
import { ZelTextInput, type ZelTextInputProps } from '../controls/inputs'
import { noFocusRing } from '../controls/keyboard'
import { ZelHeader, ZelText } from '../controls/text'
import { useClearOfKeyboard, useReveal } from '../frames/reveal'
import { useFormContext } from './FormProvider'
import { formControlStyles as styles } from './formStyles'
import { MLWController } from './MLWController'
import { useIsReadOnly } from './readOnly'
import { numberCheck, type Rules, useRules } from './rules'
import type { SearchableProps, SelectOption } from './Searchable'
import { SearchableModal } from './SearchableModal'
import type { FormControl } from './useForm'
import type { OptionKey } from './useSelection'

/** The longest text that a column of notes holds. */
export const TEXT_MAX = 65535

export interface FormFieldProps<Name extends string, Value = string> {
  control: FormControl<Name>
  name: NoInfer<Name>
  label?: string
  /** False where the screen draws a heading of its own: only screen readers get the label then. */
  heading?: boolean
  labelStyle?: StyleProp<TextStyle>
  placeholder?: string
  rules?: Rules
  /** What messages call the field. */
  errorName?: string
  disabled?: boolean
  containerStyle?: StyleProp<ViewStyle>
  style?: StyleProp<TextStyle>
  /** Told before the form has the value. */
  onChange?: (value: Value) => void
}

/** So much of the screen the toast covers that tells what is wrong with a field. */
const TOAST_ROOM = 150

/** What every field has around its input. */
interface FieldBoxProps extends Pick<
  FormFieldProps<string>,
  'name' | 'label' | 'labelStyle' | 'containerStyle' | 'heading'
> {
  error?: string
  children: ReactNode
}

export function FieldBox(props: FieldBoxProps) {
  const { name, error, heading = true, label, labelStyle, containerStyle, children } = props
  const box = useRef<View>(null)
  const reveal = useReveal()
  const { setPlace } = useFormContext()
  useEffect(() => setPlace(name, () => reveal(box.current, TOAST_ROOM)), [name, setPlace, reveal])
  return (
    <View ref={box} style={[styles.container, containerStyle]}>
      {heading && label && <ZelHeader style={[styles.label, labelStyle]}>{label}</ZelHeader>}
      {children}
      <ZelErrorText error={error} />
    </View>
  )
}

export function ZelErrorText({ error }: { error?: string }) {
  return error ? <ZelText style={styles.error}>{error}</ZelText> : null
}

interface InputProps<Name extends string> extends FormFieldProps<Name> {
  keyboardType?: KeyboardTypeOptions
  /** What the form takes for a typed text. */
  corrected?: (text: string) => string
}

export function ZelInput<Name extends string>({ keyboardType, ...props }: InputProps<Name>) {
  return (
    <TextField
      {...props}
      input={{
        autoCapitalize: getCapitals(props.label, keyboardType),
        keyboardType,
        returnKeyType: 'next',
        style: styles.input,
      }}
    />
  )
}

function getCapitals(label?: string, keyboardType?: KeyboardTypeOptions) {
  if (keyboardType === 'email-address') return 'none'
  return label === 'Scene Number' ? 'characters' : 'sentences'
}

export function ZelTextArea<Name extends string>(props: FormFieldProps<Name>) {
  return <TextField {...props} input={{ multiline: true, scrollEnabled: false, style: styles.textArea }} />
}

interface TextFieldProps<Name extends string> extends InputProps<Name> {
  /** What tells the kinds of text fields apart. */
  input: ZelTextInputProps
}

function TextField<Name extends string>({ input, ...props }: TextFieldProps<Name>) {
  const { disabled, label, placeholder, corrected, onChange } = props
  const [rules, maxLength] = useRules(props.rules, props.errorName)
  return (
    <MLWController
      {...props}
      rules={rules}
      render={(field) => (
        <FieldBox {...props} error={field.error}>
          <TextInputBox
            {...input}
            aria-label={label}
            editable={!disabled}
            containerStyle={disabled && styles.disabled}
            error={Boolean(field.error)}
            placeholder={placeholder}
            maxLength={maxLength}
            value={field.value}
            inputRef={field.ref}
            corrected={corrected}
            onChangeText={(text) => {
              onChange?.(text)
              field.onChange(text)
            }}
            onSubmitEditing={input.multiline ? undefined : field.setFocus}
            style={[input.style, props.style]}
          />
        </FieldBox>
      )}
    />
  )
}

interface NumberProps<Name extends string> extends FormFieldProps<Name, number> {
  /** With a point and two digits after it. */
  decimal?: boolean
}

export function ZelNumber<Name extends string>({ decimal = false, onChange, ...props }: NumberProps<Name>) {
  const [rules, maxLength] = useRules(props.rules, props.errorName)
  return (
    <ZelInput
      {...props}
      rules={{ ...rules, validate: numberCheck(maxLength, decimal) }}
      keyboardType={decimal ? 'decimal-pad' : 'number-pad'}
      corrected={toPlainNumber}
      onChange={(text) => onChange?.(Number(text))}
    />
  )
}

type ListProps<Option> = Omit<SearchableProps<Option>, 'style'>

/** Holds the key of one option. */
export const ZelSelect = <Name extends string, Option = SelectOption>(
  props: FormFieldProps<Name, OptionKey> & ListProps<Option>,
) => <SelectField<Name, OptionKey, Option> {...props} render={(list) => <SearchableModal<Option> {...list} />} />

/** Holds the keys of all chosen options. */
export const ZelMultiSelect = <Name extends string, Option = SelectOption>(
  props: FormFieldProps<Name, OptionKey[]> & ListProps<Option>,
) => (
  <SelectField<Name, OptionKey[], Option>
    {...props}
    render={(list) => <SearchableModal<Option> {...list} multiSelect />}
  />
)

interface SelectFieldProps<Name extends string, Value, Option> extends FormFieldProps<Name, Value>, ListProps<Option> {
  render: (list: ListProps<Option> & { error: boolean; value: Value; onChange: (value: Value) => void }) => ReactNode
}

function SelectField<Name extends string, Value, Option>(props: SelectFieldProps<Name, Value, Option>) {
  const { name, control, rules, errorName, heading, onChange, render, ...list } = props
  return (
    <MLWController
      {...{ name, control, rules, errorName }}
      render={(field) => (
        <FieldBox
          {...props}
          error={field.error}
          containerStyle={[heading === false && styles.flat, props.containerStyle]}
        >
          {render({
            ...list,
            error: Boolean(field.error),
            value: field.value,
            onChange(value) {
              onChange?.(value)
              field.onChange(value)
            },
          })}
        </FieldBox>
      )}
    />
  )
}

/** Holds 1 or 0. */
export function ZelCheckbox<Name extends string>(props: FormFieldProps<Name, boolean>) {
  const isReadOnly = useIsReadOnly()
  return (
    <MLWController
      {...props}
      render={(field) => (
        <FieldBox {...props} error={field.error}>
          <Checkbox
            checkText={props.label ?? ''}
            checked={Boolean(field.value)}
            disabled={props.disabled || isReadOnly}
            onPress={(isChecked) => {
              props.onChange?.(isChecked)
              field.onChange(isChecked ? 1 : 0)
            }}
          />
        </FieldBox>
      )}
    />
  )
}

interface TextInputBoxProps extends ZelTextInputProps, Pick<InputProps<string>, 'corrected'> {
  containerStyle?: StyleProp<ViewStyle>
  error?: boolean
}

/** A text input in a frame that shows the focus and errors. Where the user may only read, it is a plain text. */
export function TextInputBox({ containerStyle, error, maxLength, corrected, ...props }: TextInputBoxProps) {
  const { t } = useTranslation()
  const [isFocused, setIsFocused] = useState(false)
  const box = useClearOfKeyboard(isFocused)
  const value = String(props.value ?? '')
  const limit = useLimit(maxLength, value.length)
  const [typed, setTyped] = useState<{ text: string; taken: string }>()

  /**
   * The box shows what was typed until the user leaves it. A phone's keyboard composes each word: beside another text in its
   * place it would write the word again. It goes past the limit, too, and the browser cuts the word once it is finished.
   */
  function type(text: string) {
    const isTooLong = limit !== undefined && text.length > limit
    const taken = isTooLong ? value : (corrected?.(text) ?? text)
    setTyped({ text, taken })
    if (!isTooLong) props.onChangeText?.(taken)
  }

  const borderColor = error ? RED : isFocused ? BLUE : GRAY_INPUT_BORDER
  if (useIsReadOnly()) return <ZelText style={styles.readOnly}>{value || t('common.na')}</ZelText>
  return (
    <View ref={box} style={[styles.box, { borderColor }, containerStyle]}>
      <ZelTextInput
        placeholderTextColor={GRAY_PAST}
        {...props}
        value={typed?.taken === value ? typed.text : props.value}
        maxLength={limit}
        onChangeText={type}
        onFocus={(event) => {
          setIsFocused(true)
          props.onFocus?.(event)
        }}
        onBlur={(event) => {
          setIsFocused(false)
          setTyped(undefined)
          props.onBlur?.(event)
        }}
        style={[noFocusRing, props.multiline && styles.lines, props.style]}
      />
    </View>
  )
}

/** A stored text may be longer. The device would cut it, or refuse letters in place of those that were deleted. */
function useLimit(maxLength: number | undefined, length: number): number | undefined {
  const [longest, setLongest] = useState(length)
  if (length > longest) setLongest(length)
  return maxLength && Math.max(maxLength, longest)
}
