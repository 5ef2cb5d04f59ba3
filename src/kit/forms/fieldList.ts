/** The fields of a form that are on screen. One that appears later comes last. */
export function makeFieldList() {
  let fields: { name: string; show?: () => void }[] = []
  return {
    /** `show` scrolls to the field. */
    addField: (name: string, show?: () => void) => void fields.push({ name, show }),
    removeField: (name: string) => void (fields = fields.filter((field) => field.name !== name)),
    getFieldArray: () => fields.map(({ name }) => name),
    showFirst: (names: string[]) => fields.find(({ name }) => names.includes(name))?.show?.(),
  }
}
