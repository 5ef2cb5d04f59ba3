const ACCENTS = /[\u0300-\u036f]/g

/** Letters that don't come apart into another one and its accent. On other keyboards people type what is below. */
const STROKED = 'ØøŁłĐđÐðĦħŦŧı'
const PLAIN = 'OoLlDdDdHhTti'
const ANY_STROKED = new RegExp(`[${STROKED}]`, 'g')

/** "Zoë" becomes "Zoe", and "Søren" "Soren". Each letter stays one. */
export function withoutAccents(text: string): string {
  const letters = text.normalize('NFD').replace(ACCENTS, '').normalize()
  return letters.replace(ANY_STROKED, (letter) => PLAIN[STROKED.indexOf(letter)]!)
}
