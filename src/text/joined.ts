/** The texts that there are, with the separator between them. */
export function joined(separator: string, ...texts: (string | number | boolean | null | undefined)[]): string {
  return texts.filter(Boolean).join(separator)
}
