import type { OptionKey } from '../kit'

/** The parameter of a form that adds records to a list: the form tells the list which ones, and the list scrolls there. */
export interface Adding {
  onAdded?: (ids: readonly OptionKey[]) => void
}
