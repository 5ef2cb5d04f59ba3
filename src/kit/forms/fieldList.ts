import type { Check } from './rules'

/** The fields of a form that are on screen. One that appears later comes last. */
export function makeFieldList() {
  let names: string[] = []
  const places = new Map<string, () => void>()
  const checks = new Map<string, Record<string, Check>>()
  return {
    addField: (name: string) => void names.push(name),
    removeField: (name: string) => void (names = names.filter((other) => other !== name)),
    getFieldArray: () => names,
    /** `show` scrolls to the field. */
    setPlace: (name: string, show: () => void) => void places.set(name, show),
    setChecks: (name: string, all: Record<string, Check>) => void checks.set(name, all),
    /** A field that was left with such a value and then hidden can't tell what is wrong with it. */
    isHiddenMistake: (name: string, value: unknown) =>
      !names.includes(name) && Object.values(checks.get(name) ?? {}).some((check) => check(value) !== true),
    showFirst(isWanted: (name: string) => boolean) {
      const name = names.find(isWanted)
      if (name) places.get(name)?.()
    },
  }
}
