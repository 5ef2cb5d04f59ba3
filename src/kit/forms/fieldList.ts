/** The fields of a form that are on screen. One that appears later comes last. */
export function makeFieldList() {
  let names: string[] = []
  const places = new Map<string, () => void>()
  return {
    addField: (name: string) => void names.push(name),
    removeField: (name: string) => void (names = names.filter((other) => other !== name)),
    getFieldArray: () => names,
    /** `show` scrolls to the field. */
    setPlace: (name: string, show: () => void) => void places.set(name, show),
    showFirst(isWanted: (name: string) => boolean) {
      const name = names.find(isWanted)
      if (name) places.get(name)?.()
    },
  }
}
