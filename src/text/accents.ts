const ACCENTS = /[\u0300-\u036f]/g

/** "Zoë" becomes "Zoe". Letters that are no others with an accent stay. */
export function withoutAccents(text: string): string {
  return text.normalize('NFD').replace(ACCENTS, '').normalize()
}
