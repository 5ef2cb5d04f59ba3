export interface DatePickerProps {
  mode: 'date' | 'time'
  /** In local time. */
  value: Date
  onChange: (date: Date) => void
  /** The device has closed it, or the user has pressed Enter in it. */
  onClose: () => void
  /** What a screen reader calls it. */
  label: string
}

/** Where the picker shows: in place of the field, in a dialog of the device's own, or in a sheet of ours. */
export type PickerPlace = 'field' | 'dialog' | 'sheet'
