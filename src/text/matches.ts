import { toPlainText } from './plainText'

/** Every second part is one that matches, whatever its accents. */
export function splitAtMatches(text: string, query: string): string[] {
  const words = toPlainText(query).split(/\W+/).filter(Boolean)
  if (words.length === 0) return [text]
  const matches = new RegExp(`\\b(${words.join('|')})`, 'i')
  if (!/[^\0-\x7f]/.test(text)) return text.split(matches)

  // Some letters become two, and lone accents none.
  const letters = [...text.normalize()]
  const plain = letters.map(toPlainText)
  let [taken, length, end] = [0, 0, 0]
  return plain
    .join('')
    .split(matches)
    .map((part) => {
      const first = taken
      end += part.length
      while (length < end || plain[taken] === '') length += plain[taken++]!.length
      return letters.slice(first, taken).join('')
    })
}
