import { useState } from 'react'

/** Null is the choice of none. */
export type OptionKey = string | number | null

/** The chosen keys. They start again when other ones are given. */
export function useSelection(given: OptionKey[]) {
  const [former, setFormer] = useState(given)
  const [selection, setSelection] = useState(given)
  if (JSON.stringify(given) !== JSON.stringify(former)) {
    setFormer(given)
    setSelection(given)
  }
  const toggle = (key: OptionKey) => setSelection(toggled(selection, key))
  return { selection, toggle }
}

/** None excludes all others. */
function toggled(selection: OptionKey[], key: OptionKey) {
  if (selection.includes(key)) return selection.filter((chosen) => chosen !== key)
  return key === null ? [null] : [...selection.filter((chosen) => chosen !== null), key]
}
