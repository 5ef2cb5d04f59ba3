/** What the screens of forms are made of. */
export { FormScreen } from './FormScreen'
export { PickerScreen } from './PickerScreen'
export { FormProvider, useFormContext } from './FormProvider'
export { FieldBox, type FormFieldProps, TEXT_MAX, TextInputBox } from './fields'
export { ZelCheckbox, ZelInput, ZelMultiSelect, ZelNumber, ZelSelect, ZelTextArea } from './fields'
export { MLWController } from './MLWController'
export { MomentDateTimePicker, ZelDatePicker, ZelDateTimePicker, ZelTimePicker } from './dateFields'
export { type Changes, type FormControl, useForm } from './useForm'
